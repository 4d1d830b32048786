#include "store/packs/CollectionLandingState.h"

#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "services/core/ServicesManager.h"
#include "store/packs/CollectionLandingWin.h"
#include "store/shop/PurchaseController.h"
#include "ui/PlatformUtils.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(CollectionLandingState) {}

static std::string WindowName() {
    return PlatformUtils::IsMobileLayout() ? "CollectionLandingWin_Mobile" : "CollectionLandingWin_Desktop";
}

void CollectionLandingState::Created() {
    State::Created();
    auto refresh = [this](auto&&...) {
        if (IsCurrent() && _landingWin)
            _landingWin->UpdateUi();
    };
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler("packages_refresh",
                                                                                   Bound(this, refresh));
}

void CollectionLandingState::Enabled() {
    ModeState::Enabled();
    // That of the last visit may still be fading out, and would take the new one with it.
    WinManager::Instance()->DestroyWindow(WindowName());
    WinManager::Instance()->PreloadWin(WindowName(), Bound(this, &CollectionLandingState::HandleWindowLoaded));
}

void CollectionLandingState::HandleWindowLoaded(SceneObject& window) {
    if (!IsCurrent())
        return WinManager::Instance()->DestroyWindow(WindowName());
    if (_landingWin)
        return;
    _landingWin = window.GetComponent<CollectionLandingWin>();
    AnimationUtils::PlayFadeInAnimation(window);
    _landingWin->OnCardCollection.Add(this, [this] { ChangeState("DeckEditorState"); });
    _landingWin->OnPackOpen.Add(this, &CollectionLandingState::HandleOnPackOpen);
    _landingWin->UpdateUi();
}

void CollectionLandingState::HandleOnPackOpen() {
    PurchaseController& purchases = *PurchaseController::Instance();
    if (!ServicesManager::Instance()->Packages->PackageDescriptions().empty()) {
        purchases.ClosePurchasePicker();
        return ChangeState("PackOpenState");
    }
    OnSubStateChanged("PurchasePickerWin");
    purchases.OpenPurchasePicker(StoreOpenRequest::GetPacksRequest());
}

void CollectionLandingState::HideForPurchasePicker() {
    if (_landingWin)
        AnimationUtils::PlayStandardOutAnimation(_landingWin->Object());
}

void CollectionLandingState::ShowAfterPurchasePicker() {
    if (_landingWin)
        AnimationUtils::PlayStandardInAnimation(_landingWin->Object());
}

Routine CollectionLandingState::StartExiting(std::string) {
    if (auto window = std::exchange(_landingWin, nullptr))
        MainMenuNavChangeAnimator::EnsureWindowGetsHidden(&window->Object(), true);
    co_return;
}
