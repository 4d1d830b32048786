/*
 * Opens the profile window as a menu state and redraws its current page.
 */
#pragma once

#include "menu/WindowState.h"

class PlayerProfileNavWin;

// The player's profile.
class PlayerProfileState : public WindowState {
    DESCRIBED(PlayerProfileState, WindowState)

    void Enabled() override;
    void FirstFrame() override;
    void Disabled() override;
    void HandleOnWindowLoaded(SceneObject& window) override;
    void UpdateUi();

    // Set in HandleOnWindowLoaded; use it only while Window() holds.
    Ref<PlayerProfileNavWin> _navWin;
};
