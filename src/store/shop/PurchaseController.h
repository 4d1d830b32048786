#pragma once

#include <functional>

#include "engine/Event.h"
#include "engine/Singleton.h"
#include "store/shop/StoreOpenRequest.h"

class PlayWin;

// Opens and closes the purchase picker for all screens.
// STAND-IN
class PurchaseController : public Singleton<PurchaseController> {
    DESCRIBED(PurchaseController, Component)

public:
    Event<> OnPurchaseCancel;
    Event<> OnPurchaseSuccess;
    // Its listener runs the action that opens the picker, now or later.
    Event<const std::function<void()>&> OnPurchasePickerOpenAttempt;

    void OpenPurchasePicker(const StoreOpenRequest&, std::function<void()> /*completed*/ = {}) {
        OnPurchasePickerOpenAttempt([this] { OnPurchaseCancel(); });
    }
    // Does nothing while it is not up.
    void ClosePurchasePicker() {}
    bool IsPurchasePickerUp() const { return false; }
    void SetPlayWinToDisableIfActive(const Ref<PlayWin>& /*chosenWin*/, const Ref<PlayWin>& /*otherWin*/) {}
};
