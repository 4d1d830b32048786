#pragma once

#include <string>
#include <vector>

#include "cards/effects/MasterMaterialUtils.h"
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

        bool IsValid() const { return true; }
    };
    struct OverrideTexture : OverrideProperty {
        DESCRIBED(OverrideTexture, OverrideProperty)
        Asset<Texture> propData;

        bool IsValid() const { return propData != nullptr; }
        void UpdateMaterial(PropertyBlock& props) const { props.SetTexture(PropertyName, propData); }
    };
    // A toggle of a master shader also switches its keyword.
    struct OverrideFloat : OverrideProperty {
        DESCRIBED(OverrideFloat, OverrideProperty)
        float propData = 0;

        void UpdateMaterial(PropertyBlock& props) const { props.SetFloat(PropertyName, propData); }
        // Empty unless the property is a toggle.
        std::string_view GetKeywordMatch(const MasterMaterialUtils::KeywordDictionary& keywords) const;
    };
    struct OverrideColor : OverrideProperty {
        DESCRIBED(OverrideColor, OverrideProperty)
        Colour propData;

        void UpdateMaterial(PropertyBlock& props) const { props.SetColour(PropertyName, propData); }
    };
    struct OverrideVector : OverrideProperty {
        DESCRIBED(OverrideVector, OverrideProperty)
        Vector4 propData;

        void UpdateMaterial(PropertyBlock& props) const { props.SetVector(PropertyName, propData); }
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
