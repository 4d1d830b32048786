/*
 * Shows an action's button picture in an image and switches scene objects between gamepad and
 * other input. While enabled, the component is registered with InputHardwareManager through the
 * IGamepadActionUi interface. SetSprite and RestoreDefaultSprite change the picture first, then
 * let UpdateInputVisuals show one object and hide the other.
 */
#include "ui/input/GamepadActionIcon.h"

#include "engine/ui/Button.h"
#include "ui/PlatformUtils.h"
#include "ui/input/AddWhileAsleep.h"
#include "ui/windows/EngineBugBypass.h"

DESCRIBE(GamepadActionIcon, _gamepadAction, _iconImage, _showForGamepad, _hideForGamepad);

void GamepadActionIcon::Created() {
    // Must be read before the first SetSprite, which overwrites the image's own picture.
    _defaultSprite = _iconImage->Sprite();
}

void GamepadActionIcon::SetSprite(const Asset<Sprite>& sprite) {
    EngineBugBypass::Image_SetSprite(*_iconImage, sprite);
    UpdateInputVisuals(true);
}

void GamepadActionIcon::RestoreDefaultSprite() {
    if (_defaultSprite)
        EngineBugBypass::Image_SetSprite(*_iconImage, _defaultSprite);
    UpdateInputVisuals(false);
}

void GamepadActionIcon::UpdateInputVisuals(bool useGamepad) const {
    if (_showForGamepad)
        _showForGamepad->SetActive(useGamepad);
    if (_hideForGamepad)
        _hideForGamepad->SetActive(!useGamepad);
}

void GamepadActionIcon::DEBUG_AddAndInitializeComponent(const Ref<Button>& button, GamepadInput::ActionType action) {
    DEBUG_AddAndInitializeComponent(button->Object(), action);
}

void GamepadActionIcon::DEBUG_AddAndInitializeComponent(SceneObject& object, GamepadInput::ActionType action) {
    if (!PlatformUtils::IsGamepadAllowed() || object.GetComponent<GamepadActionIcon>())
        return;
    for (const char* path : {"Bkd/Icon", "Bkd", "Icon"}) {
        Ref<SceneObject> child = object.FindChild(path);
        if (!child)
            continue;
        if (auto image = child->GetComponent<Image>()) {
            AddWhileAsleep<GamepadActionIcon>(object, [&](GamepadActionIcon& icon) {
                icon._gamepadAction = action;
                icon._iconImage = image;
            });
        }
        // The first child found ends the search, even without an Image: if "Bkd" exists but has
        // none, "Icon" is not tried.
        return;
    }
}
