/*
 * Ends a match and brings the player back to the menus. StopMatch moves the phase to Leaving and
 * picks one of three ways: an offer to restart after network trouble, a popup after a rejection,
 * or a plain exit behind a blackout. Each way runs EndConnectionToServer, which empties the host
 * and so makes IsOutsideOfMatch true. The last two go on to GoToMainScene, which opens the menus.
 */
#include <stdexcept>
#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "base/Log.h"
#include "base/Preferences.h"
#include "engine/Bound.h"
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "engine/content/SceneFile.h"
#include "engine/draw/QualityLevels.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/AccountWide.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

static constexpr const char* MenuScene = "MainMenu";

// On such devices there is no room for the menus and a match at the same time.
static bool IsShortOfMemory() {
    // Levels up to and including 1 count as short of memory; from 2 on, scenes are read ahead.
    constexpr int LastLowQuality = 1;
    return QualityLevels::Current() <= LastLowQuality;
}

// Skipping the read costs only time on the way to the menus, since GoToMainScene begins it anyway.
void GameNetworkManager::ReadAhead(const char* scene) {
    if (!IsShortOfMemory())
        _nextScene = AssetCache::Begin<SceneFile>(scene);
}

void GameNetworkManager::PrepareToLeave() {
    ReadAhead(MenuScene);
}

void GameNetworkManager::StopMatch(bool dueToNetworkIssues) {
    // Sets the phase and learns the former one in a single step, so a repeated call ends here and
    // cannot open a second popup.
    if (std::exchange(_phase, Phase::Leaving) == Phase::Leaving)
        return;
    Log::Info("StopMatch");
    _opponentMatchingAvatarName.clear();
    // Returns before the saved flag is cleared, so it outlasts the restart and TakeInterruption
    // can report the match to the next run.
    if (dueToNetworkIssues)
        return OfferReconnection();
    SetIsInMatch(false);
    if (_rejectReason != CcgRpc::REJECT_NONE)
        return ShowRejection();
    LoadingScreenRequest::UntilSceneEnds("SceneChange", {.FgDelay = 0});
    // The other two ways cut the connection at once. Here that is left to the callback, and until
    // it runs the host is still set.
    LoadingScreenManager::Blackout(Bound(this, [this] {
        EndConnectionToServer();
        GoToMainScene();
    }));
}

void GameNetworkManager::KickFromMatch() {
    if (_phase == Phase::Leaving || IsOutsideOfMatch())
        return;
    // Has to be set before StopMatch, which reads it to choose the popup. The check above keeps a
    // reason from being left behind when StopMatch would do nothing.
    _rejectReason = CcgRpc::REJECT_KICKED;
    StopMatch();
}

void GameNetworkManager::LoadScene(int32_t) {
    throw std::logic_error("Loading a scene by its id is not implemented");
}

// Saved, because the client may be closed in the middle of a match, and its next run has to know.
static std::string IsInMatchKey() {
    return AccountNotes::KeyOf("IsInMatch");
}

void GameNetworkManager::SetIsInMatch(bool isInMatch) {
    Preferences::SetInt(IsInMatchKey(), isInMatch);
}

bool GameNetworkManager::TakeInterruption() {
    const bool wasInMatch = Preferences::GetInt(IsInMatchKey()) != 0;
    SetIsInMatch(false);
    return wasInMatch;
}

// However the popup is closed, even by a click beside it, the client restarts. If no popup can be
// shown, it restarts at once.
void GameNetworkManager::OfferReconnection() {
    EndConnectionToServer();
    ShowPopup("matchError.title", "brisel.match.timeout.prompt.body", "disconnectAlert.reconnect",
              &ServicesManager::RebootApplication);
}

void GameNetworkManager::ShowRejection() {
    EndConnectionToServer();
    const char* title = "matchError.title";
    const char* text = "matchError.message";
    if (_rejectReason == CcgRpc::REJECT_NO_OPPONENT) {
        title = "match.connectionerror.title";
        text = "match.connectionerror.message";
    } else if (_rejectReason == CcgRpc::REJECT_KICKED) {
        title = "spectator.viewer.kick.title";
        text = "spectator.viewer.kick.description";
    }
    // Cleared once the texts are chosen; otherwise the next regular end of a match would look like
    // a rejection.
    _rejectReason = CcgRpc::REJECT_NONE;
    ShowPopup(title, text, "common.dialog.ok", Bound(this, &GameNetworkManager::GoToMainScene));
}

void GameNetworkManager::ShowPopup(const char* title, const char* text, const char* button,
                                   std::function<void()> whenHidden) const {
    LoadingScreenRequest::UntilSceneEnds("GameNetworkManager");
    // Between two scenes nobody can be told.
    if (!WinManager::IsPopupWinAvailable())
        return whenHidden();
    Notices::Insist({.TitleText = Localized(title),
                     .TopBodyText = Localized(text),
                     .ConfirmBtnText = Localized(button),
                     .ClickingBackgroundTriggersHide = true,
                     .HideCallback = std::move(whenHidden)});
}

// Serves remote and local hosts alike: for a remote one, StopLocalHost finds two null pointers.
// Messages that the board has not taken yet are lost with the inbox.
void GameNetworkManager::EndConnectionToServer() {
    _tcpClient.reset();
    StopLocalHost();
    if (auto services = ServicesManager::Instance())
        services->Matching->ForgetMatch();
    _hostServer.clear();
    _inbox = {};
    _sinceFirstAttempt.Reset();
    _sinceDecision.Reset();
    ClearSequenceData();
}

void GameNetworkManager::GoToMainScene() {
    // Frees the match's content before the menus are read, so that both need not fit at once. The
    // flush needs _matchNetworkClient, which is why the reference is dropped only afterwards.
    if (IsShortOfMemory()) {
        if (_matchNetworkClient)
            _matchNetworkClient->OnFlushCardPool();
        AssetCache::UnloadUnused();
    }
    _matchNetworkClient = nullptr;
    // Read while the music ends.
    _nextScene = AssetCache::Begin<SceneFile>(MenuScene);
    // The scene changes in the fade's callback, not on return from this method. The lambda
    // captures nothing, so it does not depend on this session.
    AudioPlaybackManager::FadeBgMusicVolumeOut([] {
        AudioPlaybackManager::StopAllCoroutines();
        Scenes::Load(MenuScene);
    });
}
