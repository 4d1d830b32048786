#pragma once

#include "menu/WindowState.h"

// The store: its window gives way to the purchase picker, and comes back when that closes.
class StoreState : public WindowState {
    DESCRIBED(StoreState, WindowState)

    void Enabled() override;
    void HandleOnWindowLoaded(SceneObject& window) override;
    void ShowAfterPurchasePicker() override;
};
