#include "store/packs/CollectionLandingState.h"

#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "store/packs/CollectionLandingWin.h"
#include "store/shop/ShopRoutes.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(CollectionLandingState) {}

static constexpr const char* WindowName = "CollectionLandingWin";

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
    // That of the last visit may still be fading out, and would take the new one with it.
    WinManager::Instance()->DestroyWindow(WindowName);
    WinManager::Instance()->PreloadWin(WindowName, Bound(this, &CollectionLandingState::HandleWindowLoaded));
}

void CollectionLandingState::HandleWindowLoaded(SceneObject& window) {
    if (!IsCurrent())
        return WinManager::Instance()->DestroyWindow(WindowName);
    if (_landingWin)
        return;
    _landingWin = window.GetComponent<CollectionLandingWin>();
    AnimationUtils::PlayFadeInAnimation(window);
    _landingWin->OnCardCollection.Add(this, [this] { ChangeState("DeckEditorState"); });
    _landingWin->OnPackOpen.Add(&ShopRoutes::HandleOnPackOpen);
    _landingWin->UpdateUi();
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
