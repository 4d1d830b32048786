/*
 * Runs the purchase picker and the purchases made through it or through other windows. Opening
 * goes through a listener if there is one, and closing ends in HandleOnHidden, which resets the
 * origin and runs the waiting action. A purchase has two signals: the shop's answer ends the wait
 * in Buy, while a separate message sets _hasBought and raises the success event. EachFrame keeps
 * the current screen informed and closes the picker when a listed window is open.
 */
#include "store/shop/PurchaseController.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "menu/StateMachine.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "services/core/neighbours/StartUp.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/picker/PurchasePickerWin.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/windows/PassingNotices.h"

DESCRIBE(PurchaseController, _purchasePickerWin_Desktop, _purchasePickerWin_Mobile, _disableIfActiveList);

void PurchaseController::OnRegistration() {
    for (const Ref<PurchasePickerWin>& picker : {_purchasePickerWin_Desktop, _purchasePickerWin_Mobile}) {
        picker->OnPurchaseCancel.Add(this, &PurchaseController::ClosePurchasePicker);
        picker->OnPurchaseConfirmed.Add(this, &PurchaseController::HandleOnPurchaseConfirmed);
    }
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "purchasecompleted_rewardschecked", Bound(this, &PurchaseController::HandleOnPurchaseCompleted));
}

// Asked anew on each call, so every method here works on the picker of the current layout.
PurchasePickerWin& PurchaseController::Picker() const {
    return PlatformUtils::IsMobileLayout() ? *_purchasePickerWin_Mobile : *_purchasePickerWin_Desktop;
}

// --- The picker ---

void PurchaseController::OpenPurchasePicker(const StoreOpenRequest& request, std::function<void()> completed) {
    if (_closingPurchasePicker)
        return;
    // The menu's bars lead from shelf to shelf, over the same screen.
    if (!IsPurchasePickerUp()) {
        _whenClosed = nullptr;
        _origin = request.Origin;
    }
    // Request and callback are copied, because a listener may keep this action and run it later.
    // The screen is told in the same step instead of in the next frame.
    std::function<void()> open = Bound(this, [=, this] {
        Picker().ProcessOpenRequest(request, completed);
        MakeRoomOnScreen();
    });
    if (OnPurchasePickerOpenAttempt.HasHandlers())
        OnPurchasePickerOpenAttempt(open);
    else
        open();
}

void PurchaseController::ClosePurchasePicker() {
    if (!IsPurchasePickerUp() || _closingPurchasePicker)
        return;
    // Set before hiding starts: until HandleOnHidden clears it, further calls to open or close are
    // ignored, and MakeRoomOnScreen leaves the screen as it is.
    _closingPurchasePicker = true;
    Picker().Hide(Bound(this, &PurchaseController::HandleOnHidden));
}

void PurchaseController::HandleOnHidden() {
    // Must be cleared before MakeRoomOnScreen below, which would otherwise return early and leave
    // the screen in its place behind the picker.
    _closingPurchasePicker = false;
    _origin = RewardsStateOrigin::Unknown;
    Picker().HideFilterTabs();
    SetCurrencyWidgetVisibility(false);
    MakeRoomOnScreen();
    // Only logs when the player has left the screen over which the picker was opened. The current
    // screen has already been told above.
    if (auto screen = std::exchange(_coveredScreen, nullptr); screen && !screen->IsCurrent()) {
        const Ref<SceneObject> current = screen->StateMachine()->CurrentState();
        Log::Info(Format("{0}.HandleOnPurchasePickerClose() currentState:{1}, IsExiting:{2}, not re-showing any UI",
                         screen->Name(), current ? current->Name() : "", screen->IsExiting));
    }
    OnPurchaseCancel();
    // Emptied before it runs, so an action that sets another one through WhenClosed doesn't wipe
    // it out.
    if (auto action = std::exchange(_whenClosed, nullptr))
        action();
}

bool PurchaseController::SellsTickets() const {
    return Picker().Category() == ShopCategory::Tickets;
}

bool PurchaseController::IsPurchasePickerUp() const {
    return Picker().IsVisible();
}

void PurchaseController::SetCurrencyWidgetVisibility(bool isVisible) {
    Picker().SetCurrencyWidgetVisibility(isVisible);
}

// The screen makes room for as long as the picker is really up; otherwise nothing might be left to be seen.
void PurchaseController::MakeRoomOnScreen() {
    const Ref<State> screen = StateMachine::Current();
    if (!screen || _closingPurchasePicker)
        return;
    screen->SetBehindPicker(IsPurchasePickerUp());
    // Only the first screen is remembered. If the state changes under the picker, the new screen
    // is told to make room, but _coveredScreen stays.
    if (IsPurchasePickerUp() && !_coveredScreen)
        _coveredScreen = screen;
}

void PurchaseController::SetPlayWinToDisableIfActive(const Ref<SceneObject>& chosenWin,
                                                     const Ref<SceneObject>& otherWin) {
    // Calling this again with the same pair changes nothing, and swapping the two leaves only the
    // newly chosen window in the list.
    std::erase(_disableIfActiveList, otherWin);
    if (std::ranges::count(_disableIfActiveList, chosenWin) == 0)
        _disableIfActiveList.push_back(chosenWin);
}

void PurchaseController::EachFrame() {
    MakeRoomOnScreen();
    if (std::ranges::any_of(_disableIfActiveList, [](const auto& window) { return window && window->IsActive(); }))
        ClosePurchasePicker();
}

// --- Buying ---

void PurchaseController::HandleOnPurchaseConfirmed(const std::string& purchaseId, int32_t purchaseCount,
                                                   CurrencyType currencyType) {
    StartRoutine(Buy(purchaseId, purchaseCount, currencyType));
}

// The id is taken by value, because the routine goes on after the caller's string may be gone.
Routine PurchaseController::Buy(std::string purchaseId, int32_t purchaseCount, CurrencyType currencyType) {
    Answer<> ended;
    // Cleared for each purchase, as it decides the outcome below: if the completion message hasn't
    // set it by the time the shop answers, the purchase counts as refused.
    _hasBought = false;
    _waiting.emplace("PurchaseController", LoadingScreenOptions{.HasClearBg = true});
    ShopAccess::Service()->PurchaseItem(purchaseId, purchaseCount, currencyType == CurrencyType::Gold, ended);
    OnPurchaseConfirmed();
    co_await ended;
    // The completion message may have taken the loading screen down already; a second reset does
    // nothing.
    _waiting.reset();
    if (!_hasBought)
        OnPurchaseRefused();
    // The tutorial only goes on once its pack is bought, so it hears of a failure, too.
    if (purchaseId == NewPlayer::ShopIndividualPackItemKey_)
        MenuHints::Tell(_hasBought ? MenuHints::OnShopPackPurchaseComplete : MenuHints::OnShopPackPurchaseRefused);
}

void PurchaseController::HandleOnPurchaseCompleted() {
    // The client has restarted since this purchase was sent.
    if (StartUp::Get().IsIniting())
        return;
    // Set before the listeners run, and the loading screen goes before the thanks appear, so that
    // it doesn't cover them.
    _hasBought = true;
    _waiting.reset();
    Picker().ShowThanks();
    PassingNotices::Instance()->ShowStinger("store.purchaseComplete");
    OnPurchaseSuccess();
}
