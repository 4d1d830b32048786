#include "store/shop/StoreState.h"

#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "menu/hints/MenuHints.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "store/shop/PurchaseController.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(StoreState) {}

static std::string GetStoreWinName() {
    return PlatformUtils::IsMobileLayout() ? "StoreWin_Mobile" : "StoreWin";
}

void StoreState::Enabled() {
    _wantsWindow = true;
    // That of the last visit may still be fading out, to be destroyed.
    WinManager::Instance()->DestroyWindow(GetStoreWinName());
    WinManager::Instance()->PreloadWin(GetStoreWinName(), Bound(this, &StoreState::HandleWindowLoaded));
}

void StoreState::Disabled() {
    StopListening();
}

void StoreState::HandleWindowLoaded(SceneObject& window) {
    if (!_wantsWindow)
        return WinManager::Instance()->DestroyWindow(window.Name());
    if (_activeStoreWindow)
        return;
    _activeStoreWindow = &window;
    window.SetActive(true);
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::StoreState);
    PurchaseController& purchases = *PurchaseController::Instance();
    purchases.OnPurchaseCancel.Add(this, &StoreState::HandleOnPurchaseCancel);
    purchases.OnPurchasePickerOpenAttempt.Add(this, &StoreState::HandleOnPurchasePickerOpenAttempt);
    MenuHints::Tell(MenuHints::OnEnterShopState, &window.Transform());
}

void StoreState::HandleOnPurchaseCancel() {
    if (_activeStoreWindow)
        AnimationUtils::PlayFadeInAnimation(*_activeStoreWindow);
    OnSubStateChanged("");
}

void StoreState::HandleOnPurchasePickerOpenAttempt() {
    if (_activeStoreWindow)
        AnimationUtils::PlayStandardOutAnimation(*_activeStoreWindow);
    OnSubStateChanged("PurchasePickerWin");
}

Routine StoreState::StartExiting(std::string) {
    StopListening();
    MainMenuNavChangeAnimator::EnsureWindowGetsHidden(std::exchange(_activeStoreWindow, nullptr), true);
    co_return;
}

void StoreState::StopListening() {
    _wantsWindow = false;
    if (auto purchases = PurchaseController::Instance()) {
        purchases->OnPurchaseCancel.RemoveAll(this);
        purchases->OnPurchasePickerOpenAttempt.RemoveAll(this);
    }
}
