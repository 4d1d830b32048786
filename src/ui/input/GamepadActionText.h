#pragma once

#include <optional>
#include <string>

#include "ui/input/InputHardwareManager.h"

// Lets a label name buttons by what they do: in "<gamepadAction=Confirm> OK" the tag becomes a picture of the button,
// and goes away while the player uses no gamepad.
class GamepadActionText : public Component, public InputHardwareManager::IGamepadActionText {
    DESCRIBED(GamepadActionText, Component)

public:
    // Sets the text, which may have tags; the label's own `SetText` would lose them.
    void SetText(const std::string& newText);
    void RestoreDefault() override;
    void SetSpriteAsset(const Asset<ScrivenSpriteAsset>& spriteAsset) override;
    void ParseGamepadActionTags();

    static std::string ReplaceGamepadActionsWithGamepadSprites(std::string text);
    static std::string StripAllGamepadActionTags(std::string text);

    // Gives the component to a label whose template has none.
    static void DEBUG_AddAndInitializeComponent(const Ref<Label>& text);

private:
    void Created() override;
    void Enabled() override { InputHardwareManager::Instance().Register(Ref<IGamepadActionText>(this)); }
    void Disabled() override { InputHardwareManager::Instance().Unregister(Ref<IGamepadActionText>(this)); }

    Ref<Label> _text;
    // The text with its tags; none before it is known.
    std::optional<std::string> _defaultText;

    Asset<ScrivenSpriteAsset> _spriteAsset;
};
