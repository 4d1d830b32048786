#pragma once

#include "menu/ModeState.h"

class PlayerProfileNavWin;

// The player's profile. Its window is loaded at each entry and destroyed at each exit.
class PlayerProfileState : public ModeState {
    DESCRIBED(PlayerProfileState, ModeState)

public:
    Routine StartExiting(std::string nextState) override;

private:
    void Enabled() override;
    void Disabled() override;
    void HideForPurchasePicker() override;
    void ShowAfterPurchasePicker() override;

    void HandleWindowLoaded(SceneObject& window);
    void UpdateUi();

    Ref<PlayerProfileNavWin> _navWin;
};
