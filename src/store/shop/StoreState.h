#pragma once

#include "menu/State.h"

// The store: its window gives way to the purchase picker, and comes back when that closes.
class StoreState : public State {
    DESCRIBED(StoreState, State)

public:
    Routine StartExiting(std::string newState) override;

private:
    void Enabled() override;
    void Disabled() override;
    void HandleWindowLoaded(SceneObject& window);
    void HandleOnPurchaseCancel();
    void HandleOnPurchasePickerOpenAttempt();
    void StopListening();

    Ref<SceneObject> _activeStoreWindow;
    bool _wantsWindow = false;
};
