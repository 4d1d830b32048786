#include "app/results/EndGameState.h"

#include "app/results/EndGameWin.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayer.h"
#include "modes/play/MatchRequest.h"
#include "modes/ranked/SeasonRolloverState.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Events.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Quests.h"
#include "services/features/progress/Rewards.h"
#include "services/features/shop/Packages.h"
#include "social/quests/QuestWin.h"
#include "social/ranks/RankedResultWin.h"
#include "store/rewards/RewardsState.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

using EndGameType = SettingsData::EndGameType;

namespace {

constexpr const char* WindowName = "EndGameWin";
constexpr const char* QuestWindowName = "QuestWin";
constexpr const char* RankWindowName = "RankedResultWin";

RetryMatchRequestData& LastMatch() {
    return *SettingsManager::Instance()->LastRetryMatchRequestData;
}

bool AreRewardsWaiting() {
    return RewardsState::ShouldEnterRewardsState(Services().Rewards, RewardsState::RewardDisplayMode::Standard);
}

bool HasNewProgress(const Ptr<QuestDescription>& quest) {
    if (quest->questType == "Title" || (quest->questType == "Story" && !NewPlayer::CheckProgress_IsMainMenuUnlocked()))
        return false;
    return QuestWin::HasUnseenProgress(*quest);
}

bool CountsForRank() {
    const ClientMatchRequest& last = LastMatch().Request;
    return last.matchType == MatchType::Multi &&
           (last.matchMode == MatchMode::VersusArena || last.matchMode == MatchMode::VersusBattle);
}

// The arena hands out the rewards of a finished run itself.
bool ReturnsToArena(ArenaType arena) {
    Ptr<ArenaClientInstance> run = arena == ArenaType::Unknown ? nullptr : Services().Arena->FindRun(arena);
    return run && (run->isCompleted || !AreRewardsWaiting());
}

}  // namespace

DESCRIBE(EndGameState, _debugEndGameType);

void EndGameState::Enabled() {
    EndGameType result = SettingsManager::Instance()->GameCompletionType;
    StartRoutine(Run(_debugEndGameType == EndGameType::None ? result : _debugEndGameType));
}

// When the player leaves for another screen and comes back, the result is shown again from its beginning.
void EndGameState::Disabled() {
    auto windows = WinManager::Instance();
    for (const char* name : {WindowName, QuestWindowName, RankWindowName}) {
        if (windows)
            windows->DestroyWindow(name);
    }
}

// Shows one window after another, and leaves out what cannot be loaded: there is no other way on from here.
Routine EndGameState::Run(EndGameType result) {
    // Covers the menu, which would be seen for a moment between the match and its result.
    std::optional<LoadingScreenRequest> cover(std::in_place, "EndGameState", LoadingScreenOptions{.IsImmediate = true});
    auto loaded = WinManager::Instance()->ShowWindow(WindowName);
    co_await loaded;
    const Ref<EndGameWin> window = loaded.Value() ? loaded.Value()->GetComponent<EndGameWin>() : nullptr;
    cover.reset();
    if (window) {
        WinManager::Instance()->SetWindowAsFirstSibling(window->Object());
        window->Show(result);
    }
    // Loaded ahead: the bare town would stand between the result and the rank.
    if (CountsForRank())
        WinManager::Instance()->PreloadWin(RankWindowName);
    if (window)
        co_await ShowGain(window, result);
    co_await ShowQuestProgress();
    co_await ShowRankedResult();
    if (SettingsManager::Instance()->LastArenaType != ArenaType::Unknown) {
        const LoadingScreenRequest waiting("EndGameState", {.HasClearBg = true});
        co_await Services().Arena->News();
    }
    DetermineNextState();
}

Routine EndGameState::ShowGain(Ref<EndGameWin> window, EndGameType result) {
    Answer<> dismissed;
    window->OnEndGameWinComplete.Add(dismissed);
    if (result != EndGameType::SpectatorWin && result != EndGameType::SpecatorLose) {
        window->SetLoadingActive(true);
        co_await WaitForRewards();
        window->UpdateXpUi();
    }
    window->SetLoadingActive(false);
    co_await dismissed;
    WinManager::Instance()->HideAndDestroyWindow(WindowName, {.HasUsualMovement = true});
}

// What the match has changed is fetched as soon as the backend has booked it, while the rewards are still on their way.
Routine EndGameState::WaitForRewards() {
    Ref<Rewards> rewards = Services().Rewards;
    co_await WaitUntil([rewards] { return !rewards->WaitingOnMatchRewards() || rewards->ReceivedPushNotification(); });
    const RoutineWait quests = Services().Quests->News();
    const RoutineWait profile = Services().Profile->News();
    const RoutineWait events = Services().Events->News();
    co_await WaitUntil([rewards] { return !rewards->WaitingOnMatchRewards(); });
    co_await quests;
    co_await profile;
    co_await events;
}

Routine EndGameState::ShowQuestProgress() {
    Ref<Quests> quests = Services().Quests;
    co_await WaitUntil([quests] { return quests->GetResponseStatus() != PolledService::ResponseStatus::Waiting; });
    if (!quests->IsReady())
        Log::Warning("EndGameState.DetermineNextState() can't check quest progress because QuestDescriptions is null");
    if (std::ranges::none_of(quests->QuestDescriptions(), HasNewProgress))
        co_return;
    auto shown = WinManager::Instance()->ShowWindow(QuestWindowName);
    co_await shown;
    if (!shown.Value())
        co_return;
    Answer<> finished;
    Ref<QuestWin> window = shown.Value()->GetComponent<QuestWin>();
    window->SetOnComplete(finished);
    window->SetQuestDisplayMode(QuestWin::QuestDisplayMode::OnlyQuestsThatHaveChanged);
    window->UpdateUi();
    co_await finished;
}

Routine EndGameState::ShowRankedResult() {
    if (!CountsForRank())
        co_return;
    // Whoever closes the result has seen the newest rank, so it must be that one. A call that was lost once is answered
    // by then; without a connection the player goes on.
    constexpr double LongestWait = 10;
    if (const Ref<Profile> profile = Services().Profile; profile->IsUnderWay()) {
        const LoadingScreenRequest waiting("EndGameState", {.HasClearBg = true});
        co_await WaitUntil([profile, end = GameTime::RealSinceStart() + LongestWait] {
            return !profile->IsUnderWay() || GameTime::RealSinceStart() > end;
        });
    }
    co_await RankedResultWin::ShowAfterMatch(LastMatch().Request.matchMode == MatchMode::VersusArena);
}

void EndGameState::DetermineNextState() {
    if (ArenaType arena = SettingsManager::Instance()->LastArenaType; ReturnsToArena(arena)) {
        StateMachine()->ClearPreviousStateOnNextStateChange();
        ChangeState(arena == ArenaType::Solo ? "SoloArena" : "VersusArena");
    } else if (LastMatch().IsRetryRequested) {
        RequestRetry();
    } else {
        LeaveForRewardsOrMenu();
    }
}

void EndGameState::LeaveForRewardsOrMenu() {
    if (AreRewardsWaiting()) {
        StateMachine()->ClearPreviousStateOnNextStateChange();
        return ChangeState(
            RewardsState::InfoFor(RewardsState::RewardDisplayMode::Standard, RewardsStateOrigin::EndGameState));
    }
    Services().Inventory->Refresh();
    Services().Packages->Refresh();
    if (NewPlayer::CheckProgress_IsMainMenuUnlocked())
        ChangeState("MainMenu");
    else
        MenuOnboardingProgress::Instance()->GoToNextState();
}

// The state stays until the backend announces the new match.
void EndGameState::RequestRetry() {
    _retrying.emplace("EndGameState");
    _retrying->SetWayBack([] { Services().Matching->MatchRequestCancel(); });
    ClientMatchRequest request = LastMatch().Request;
    request.useChallengeTurnTimers = false;
    MatchRequest::Send(request, Bound(this, [this, request](const ClientMatchRequestResult& answer) {
                           HandleRetryAnswered(request, answer);
                       }));
}

void EndGameState::HandleRetryAnswered(const ClientMatchRequest& request, const ClientMatchRequestResult& answer) {
    LastMatch().IsRetryRequested = false;
    if (answer.resultCode == ResultCode::Ok) {
        StartRoutine(WaitForRetriedMatch());
        return;
    }
    _retrying.reset();
    if (answer.IsCancelled)
        return LeaveForRewardsOrMenu();
    MatchRequest::TellRefusal(request, answer, Bound(this, [this] {
                                  // The end of a season may have led on meanwhile.
                                  if (IsActiveAndEnabled())
                                      LeaveForRewardsOrMenu();
                              }));
    LastMatch().Clear();
    if (answer.resultCode == ResultCode::SeasonRolloverRequired)
        SeasonRolloverState::TriggerSeasonRollover(*this);
}

// A request that cannot be kept alive is dropped without a word. So whoever hears nothing from the backend is led on
// after a while, without a press.
Routine EndGameState::WaitForRetriedMatch() {
    constexpr double LongestWait = 30;
    const double end = GameTime::RealSinceStart() + LongestWait;
    co_await _retrying->For(WaitUntil([end] {
        const Matching& matching = *Services().Matching;
        // A match that was found may still be loading then.
        const bool isGivenUp = matching.IsLocalPlayerMatching() && GameTime::RealSinceStart() > end;
        return matching.CurrentMatchRequestId().empty() || isGivenUp;
    }));
    Services().Matching->MatchRequestCancel();
    _retrying.reset();
    LeaveForRewardsOrMenu();
}
