#pragma once

#include <functional>
#include <string>

#include "menu/State.h"

class MainMenu;

// The screen of a way to play. It steps aside for the purchase picker, and leaves only after the wait for a match has
// shown the opponent.
class ModeState : public State {
    DESCRIBED(ModeState, State)

public:
    // Those who override it call it, or its two steps.
    void StartExiting(const std::string& newState) override;

protected:
    // Those who override them call these.
    void Enabled() override;
    void Disabled() override;

    // Current, and not being left. Answers that come later must draw nothing.
    bool IsCurrent() const { return IsActiveAndEnabled() && !_hasBegunToLeave; }

    virtual void HideForPurchasePicker() {}
    // Only while the state is current.
    virtual void ShowAfterPurchasePicker() {}

    // For the play window, and for the routes that lead the same way from everywhere.
    MainMenu& Menu() const;
    static void ShowError(const std::string& bodyKey, std::function<void()> onConfirmed = {});

    // The two steps of `StartExiting`, for a state with an exit of its own between them.
    void BeginLeaving() { _hasBegunToLeave = true; }
    Routine Leave(std::string newState);

private:
    void HandleOnPurchasePickerOpenAttempt();
    void HandleOnPurchasePickerClose();

    bool _hasBegunToLeave = false;
};
