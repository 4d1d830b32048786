#include "app/ExitState.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "engine/Scenes.h"
#include "match/session/GameNetworkManager.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/loading/LoadingWin.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(ExitState) {}

void ExitState::Enabled() {
    // Locked, because a player who went back now would not get out of the loading screen.
    SetIsLocked(true);
    // The end of the start sets it, too, but is left out when a match still goes on.
    SettingsManager::Instance()->HasGameLoaded = true;
    StartRoutine(Leave());
}

Routine ExitState::Leave() {
    const Ref<LoadingWin> screen = LoadingScreenManager::Instance()->LoadingWin();
    const bool isAlreadyThere = screen->Object().IsActive();
    // Behind a clear one, the menus would still be seen.
    if (!screen->HidesAll())
        LoadingScreenRequest::UntilSceneEnds("ExitState", {.IsImmediate = true, .FgDelay = 0});
    constexpr float SecondsToAppear = 0.5f;
    if (!isAlreadyThere)
        co_await WaitSeconds(SecondsToAppear);
    if (IsMatchThere())
        AudioPlaybackManager::FadeBgMusicVolumeOut(&LoadMatchScene);
}

// The match may have ended meanwhile. Then the session tells the player, and leads back.
bool ExitState::IsMatchThere() {
    auto session = GameNetworkManager::Instance();
    if (session && !session->IsOutsideOfMatch())
        return true;
    Log::Warning("Failed to enter game scene");
    return false;
}

void ExitState::LoadMatchScene() {
    if (!IsMatchThere())
        return;
    AudioPlaybackManager::StopAllCoroutines();
    Scenes::Load(GameNetworkManager::MatchScene);
}
