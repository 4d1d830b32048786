#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/draw/Texture.h"

class LocalizeScriven;

// Draws a text into a small texture, so that it can be printed on a thing in the world.
class DynamicTextTexture : public Component {
    DESCRIBED(DynamicTextTexture, Component)

public:
    // None while the component is disabled.
    const Asset<::Texture>& Texture() const { return _renderTexture; }
    // Drawn once, at the end of this frame.
    void SetText(const std::string& key);

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    Routine Draw();

    // Disabled: it draws only when asked.
    Ref<Camera> _renderCamera;
    Ref<LocalizeScriven> _locText;

    Asset<::Texture> _renderTexture;
};
