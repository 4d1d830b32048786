/*
 * Opens the store window when the state is enabled and, once it is loaded, shows it with sound,
 * music and hints.
 */
#include "store/shop/StoreState.h"

#include "audio/AudioPlaybackManager.h"
#include "menu/hints/MenuHints.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(StoreState) {}

static std::string GetStoreWinName() {
    return "StoreWin";
}

void StoreState::Enabled() {
    OpenWindow(GetStoreWinName());
}

void StoreState::HandleOnWindowLoaded(SceneObject& window) {
    window.SetActive(true);
    AudioPlaybackManager::PlayFxSfxAudio("shop_bell", 0);
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::StoreState);
    MenuHints::Tell(MenuHints::OnEnterShopState, &window.Transform());
}

void StoreState::ShowAfterPurchasePicker() {
    // The state may have no window here; then there is nothing to fade in.
    if (Window())
        AnimationUtils::PlayFadeInAnimation(*Window());
}
