#pragma once

#include <functional>
#include <optional>

#include "engine/Singleton.h"
#include "store/shop/StoreOpenRequest.h"
#include "ui/loading/LoadingScreenRequest.h"

class PurchasePickerWin;
class State;

// The one way to buying: opens and closes the purchase picker for all screens, and hands purchases to the shop.
class PurchaseController : public Singleton<PurchaseController> {
    DESCRIBED(PurchaseController, Component)

public:
    // Raised when a purchase is on its way to the backend.
    Event<> OnPurchaseConfirmed;
    // Raised when the picker has closed, also after a purchase.
    Event<> OnPurchaseCancel;
    Event<> OnPurchaseSuccess;
    // Raised when a confirmed purchase has failed.
    Event<> OnPurchaseRefused;
    // Exactly one listener runs the action that opens the picker, now or later.
    Event<const std::function<void()>&> OnPurchasePickerOpenAttempt;

    // `completed` runs when the first page is drawn. Ignored while the picker closes.
    void OpenPurchasePicker(const StoreOpenRequest& request, std::function<void()> completed = {});
    // Does nothing while the picker is closed.
    void ClosePurchasePicker();
    // Runs the action once, after the listeners of `OnPurchaseCancel`. The next opening of a closed picker forgets it.
    void WhenClosed(std::function<void()> action) { _whenClosed = std::move(action); }
    bool IsPurchasePickerUp() const;
    // Which shelf is open; the player may have gone on to another one.
    bool SellsTickets() const;
    // Where the picker was opened, so that rewards lead back there.
    RewardsStateOrigin Origin() const { return _origin; }
    // What the player owns, until the picker closes. For screens without the menu's bars.
    void SetCurrencyWidgetVisibility(bool isVisible);
    // Closes the picker whenever the chosen window is open, and no longer for the other one.
    void SetPlayWinToDisableIfActive(const Ref<SceneObject>& chosenWin, const Ref<SceneObject>& otherWin);

    // Buys the item, and waits behind a loading screen until it has come.
    void HandleOnPurchaseConfirmed(const std::string& purchaseId, int32_t purchaseCount, CurrencyType currencyType);

private:
    void OnRegistration() override;
    void EachFrame() override;
    PurchasePickerWin& Picker() const;
    void HandleOnHidden();
    void MakeRoomOnScreen();
    Routine Buy(std::string purchaseId, int32_t purchaseCount, CurrencyType currencyType);
    void HandleOnPurchaseCompleted();

    Ref<PurchasePickerWin> _purchasePickerWin_Desktop;
    Ref<PurchasePickerWin> _purchasePickerWin_Mobile;
    std::vector<Ref<SceneObject>> _disableIfActiveList;

    // The loading screen until a purchase has arrived, or has failed.
    std::optional<LoadingScreenRequest> _waiting;
    bool _closingPurchasePicker = false;
    // Over which the picker was opened; it may have been left since.
    Ref<State> _coveredScreen;
    std::function<void()> _whenClosed;
    RewardsStateOrigin _origin = RewardsStateOrigin::Unknown;
    bool _hasBought = false;
};
