#pragma once

#include <string>

#include "menu/State.h"
#include "ui/windows/UiInputController.h"

class AvatarPickerWin;

// The choice of an avatar, in the first run and from the profile.
class AvatarPickerState : public State, public UiInputController::EscHandler {
    DESCRIBED(AvatarPickerState, State)

public:
    // A new player cannot leave without an avatar.
    bool HandleEscape() override;

private:
    void Enabled() override;
    void Disabled() override;
    void HandleWindowLoaded(SceneObject& window);
    void HandleOnDone(const std::string& avatarName);

    Ref<AvatarPickerWin> _avatarPickerWin;
};
