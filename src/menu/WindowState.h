#pragma once

#include "menu/State.h"

// A screen whose window is loaded at each entry and destroyed at each exit. Meanwhile it makes room for the purchase
// picker.
class WindowState : public State {
    DESCRIBED(WindowState, State)

public:
    Routine StartExiting(std::string newState) override;

protected:
    void OpenWindow(const std::string& name);
    // Gets the window while it is still inactive. Not called when the player has left before the window came.
    virtual void HandleOnWindowLoaded(SceneObject& window) = 0;
    void HideForPurchasePicker() override;
    void ShowAfterPurchasePicker() override;

    // None before it is there, and while the state is being left.
    const Ref<SceneObject>& Window() const { return _window; }

private:
    Ref<SceneObject> _window;
};
