#pragma once

#include <functional>
#include <string>

#include "menu/State.h"

class MainMenu;

// The screen of a way to play, which steps aside for the purchase picker.
class ModeState : public State {
    DESCRIBED(ModeState, State)

protected:
    // Those who override them call these.
    void Enabled() override;
    void Disabled() override;

    virtual void HideForPurchasePicker() {}
    // Only while the state is current.
    virtual void ShowAfterPurchasePicker() {}

    // For the play window, and for the routes that lead the same way from everywhere.
    MainMenu& Menu() const;
    static void ShowError(const std::string& bodyKey, std::function<void()> onConfirmed = {});

private:
    void HandleOnPurchasePickerOpenAttempt();
    void HandleOnPurchasePickerClose();
};
