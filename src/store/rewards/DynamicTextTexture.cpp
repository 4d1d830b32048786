/*
 * Renders a localised text through a camera into a square texture that exists from Enabled to
 * Disabled, with one draw at the end of the frame for each request.
 */
#include "store/rewards/DynamicTextTexture.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Window.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(DynamicTextTexture, _renderCamera, _locText);

void DynamicTextTexture::Created() {
    Window::OnRestored->Add(this, [this] {
        // No texture means that the component is disabled, so there is nothing to draw again.
        if (_renderTexture)
            StartRoutine(Draw());
    });
}

void DynamicTextTexture::Enabled() {
    constexpr int Side = 256;
    _renderTexture = ::Texture::MakeTarget(Side, Side);
    _renderCamera->SetTarget(_renderTexture);
}

void DynamicTextTexture::Disabled() {
    if (_renderCamera)
        _renderCamera->SetTarget(nullptr);
    _renderTexture = nullptr;
}

void DynamicTextTexture::SetText(const std::string& key) {
    _locText->SetKey(key);
    StartRoutine(Draw());
}

Routine DynamicTextTexture::Draw() {
    co_await EndOfFrame();
    _renderCamera->DrawNow();
}
