#include "store/shop/StoreState.h"

#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "menu/hints/MenuHints.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(StoreState) {}

static std::string GetStoreWinName() {
    return "StoreWin";
}

void StoreState::Enabled() {
    // That of the last visit may still be fading out, to be destroyed.
    WinManager::Instance()->DestroyWindow(GetStoreWinName());
    WinManager::Instance()->PreloadWin(GetStoreWinName(), Bound(this, &StoreState::HandleWindowLoaded));
}

void StoreState::HandleWindowLoaded(SceneObject& window) {
    if (!IsCurrent())
        return WinManager::Instance()->DestroyWindow(window.Name());
    if (_activeStoreWindow)
        return;
    _activeStoreWindow = &window;
    window.SetActive(true);
    AudioPlaybackManager::PlayFxSfxAudio("shop_bell", 0);
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::StoreState);
    MenuHints::Tell(MenuHints::OnEnterShopState, &window.Transform());
}

void StoreState::HideForPurchasePicker() {
    if (_activeStoreWindow)
        AnimationUtils::PlayStandardOutAnimation(*_activeStoreWindow);
}

void StoreState::ShowAfterPurchasePicker() {
    if (_activeStoreWindow)
        AnimationUtils::PlayFadeInAnimation(*_activeStoreWindow);
}

Routine StoreState::StartExiting(std::string) {
    MainMenuNavChangeAnimator::EnsureWindowGetsHidden(std::exchange(_activeStoreWindow, nullptr), true);
    co_return;
}
