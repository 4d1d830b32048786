/*
 * Hides the screen of a play mode while the purchase picker is open and shows it again when the
 * purchase is cancelled. While enabled, the state listens for attempts to open the picker; an
 * attempt adds a listener for the cancellation, which removes itself when it runs. Disabling
 * removes both.
 */
#include "menu/ModeState.h"

#include "app/landing/MainMenu.h"
#include "base/Format.h"
#include "base/Log.h"
#include "menu/StateMachine.h"
#include "store/shop/PurchaseController.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(ModeState) {}

void ModeState::Enabled() {
    PurchaseController::Instance()->OnPurchasePickerOpenAttempt.Add(this,
                                                                    &ModeState::HandleOnPurchasePickerOpenAttempt);
}

void ModeState::Disabled() {
    if (auto purchases = PurchaseController::Instance()) {
        purchases->OnPurchasePickerOpenAttempt.RemoveAll(this);
        purchases->OnPurchaseCancel.RemoveAll(this);
    }
}

void ModeState::HandleOnPurchasePickerOpenAttempt() {
    Event<>& cancelled = PurchaseController::Instance()->OnPurchaseCancel;
    // Two attempts without a cancellation in between would otherwise add the listener twice and
    // show the screen twice.
    cancelled.RemoveAll(this);
    cancelled.Add(this, &ModeState::HandleOnPurchasePickerClose);
    HideForPurchasePicker();
}

void ModeState::HandleOnPurchasePickerClose() {
    PurchaseController::Instance()->OnPurchaseCancel.RemoveAll(this);
    OnSubStateChanged("");
    // If the player is already leaving when the picker closes, the screen stays hidden and a log
    // line says so.
    if (IsCurrent())
        return ShowAfterPurchasePicker();
    const Ref<SceneObject>& current = StateMachine()->CurrentState();
    Log::Info(Format("{0}.HandleOnPurchasePickerClose() currentState:{1}, IsExiting:{2}, not re-showing any UI", Name(),
                     current ? current->Name() : "", IsExiting));
}

// Searches from the parent, which holds the states. A MainMenu must exist there, as the result is
// dereferenced unchecked.
MainMenu& ModeState::Menu() const {
    return *Object().Parent()->GetComponentInChildren<MainMenu>(true);
}

void ModeState::ShowError(const std::string& bodyKey, std::function<void()> onConfirmed) {
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("error.generic.title"),
                                           .TopBodyText = Localized(bodyKey),
                                           .ConfirmBtnText = Localized("common.dialog.ok"),
                                           .ConfirmCallback = std::move(onConfirmed)});
}
