#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/draw/Texture.h"

// Gives the particle system beside it values of its own over those of a shared material. In reserve.
class FxMaterialController : public Component {
    DESCRIBED(FxMaterialController, Component)

public:
    struct OverrideProperty {
        DESCRIBED(OverrideProperty)
        std::string PropertyName;
        bool Enabled = false;
    };
    struct OverrideTexture : OverrideProperty {
        DESCRIBED(OverrideTexture, OverrideProperty)
        Asset<Texture> propData;
    };
    // A toggle of a master shader also switches its keyword.
    struct OverrideFloat : OverrideProperty {
        DESCRIBED(OverrideFloat, OverrideProperty)
        float propData = 0;
    };
    struct OverrideColor : OverrideProperty {
        DESCRIBED(OverrideColor, OverrideProperty)
        Colour propData;
    };
    struct OverrideVector : OverrideProperty {
        DESCRIBED(OverrideVector, OverrideProperty)
        Vector4 propData;
    };

private:
    void Enabled() override;
    // The keywords stay.
    void Disabled() override;
    void SwitchKeywords(Renderer& renderer) const;

    std::vector<OverrideTexture> overrideTextures;
    std::vector<OverrideFloat> overrideFloats;
    std::vector<OverrideColor> overrideColors;
    std::vector<OverrideVector> overrideVectors;
};
