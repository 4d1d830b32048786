#pragma once

#include "engine/ui/Image.h"
#include "ui/input/InputHardwareManager.h"

// While the player uses a gamepad, an image shows the button for an action.
class GamepadActionIcon : public Component, public InputHardwareManager::IGamepadActionUi {
    DESCRIBED(GamepadActionIcon, Component)

public:
    GamepadInput::ActionType GetActionType() const override { return _gamepadAction; }
    void SetSprite(const Asset<Sprite>& sprite) override;
    void RestoreDefaultSprite() override;
    void UpdateInputVisuals(bool useGamepad) const;

    // Not only for debugging: gives an icon to a button whose template has none.
    static void DEBUG_AddAndInitializeComponent(const Ref<Button>& button, GamepadInput::ActionType action);
    static void DEBUG_AddAndInitializeComponent(SceneObject& object, GamepadInput::ActionType action);

private:
    void Created() override;
    void Enabled() override { InputHardwareManager::Instance().Register(Ref<IGamepadActionUi>(this)); }
    void Disabled() override { InputHardwareManager::Instance().Unregister(Ref<IGamepadActionUi>(this)); }

    GamepadInput::ActionType _gamepadAction = GamepadInput::ActionType::Confirm;
    Ref<Image> _iconImage;
    // Both may be missing.
    Ref<SceneObject> _showForGamepad;
    Ref<SceneObject> _hideForGamepad;

    Asset<Sprite> _defaultSprite;
};
