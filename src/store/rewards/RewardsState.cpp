/*
 * Runs the rewards screen as a state of the menu, from arrival to departure. Entering resets what
 * belongs to one visit, settles the destination, then loads the window, waits for the service and
 * hands the sorted rewards to the table. From there the events of the table and the window drive
 * the claims, the turning of pages and the selection. Departures pass through ExitState, which
 * lets one call per visit through, fades the window, clears the table and changes the state. The
 * window comes late and goes early, so code that runs after a wait has to check that it is still
 * there.
 */
#include "store/rewards/RewardsState.h"

#include <algorithm>

#include "audio/ArenaVOManager.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/StableSort.h"
#include "engine/Bound.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "menu/StateMachine.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "menu/hints/NewPlayerGuide.h"
#include "menu/hints/NewPlayerQuests.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/ArenaScore.h"
#include "services/features/progress/Quests.h"
#include "social/quests/QuestWin.h"
#include "store/rewards/RewardContainer.h"
#include "store/rewards/Rewards3d.h"
#include "store/rewards/RewardsWin.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(RewardsState, _rewards3d);

namespace {

constexpr const char* WindowName = "RewardsWin";

Rewards& RewardsService() {
    return *ServicesManager::Instance()->Rewards;
}

bool IsFetching(const PolledService& service) {
    return service.GetResponseStatus() == PolledService::ResponseStatus::Waiting;
}

// Quests and unknown sources come first.
int SortKey(const RewardDescription& reward) {
    using enum RewardSource;
    // The position in this list is the key: LevelUp gets 0, Game 2 and EventRank 9, so level-up
    // rewards lie before those of a game.
    constexpr RewardSource Order[] = {LevelUp,   TwitchDrop,  Game,   Campaign,  SeasonRollover,
                                      SoloArena, VersusArena, Refund, EventWins, EventRank};
    return Lists::IndexOf(Order, reward.source);
}

// Filters and sorts a copy, so the list of the service keeps its own order. The sort is stable:
// two rewards from the same source stay in the order in which the service gave them.
std::vector<RewardDescription> RewardsOf(const Rewards& service, RewardsState::RewardDisplayMode displayMode) {
    const std::vector<RewardSource> sources = RewardsState::GetRewardSources(displayMode);
    std::vector<RewardDescription> rewards = service.RewardDescriptions();
    std::erase_if(rewards,
                  [&](const RewardDescription& reward) { return std::ranges::count(sources, reward.source) == 0; });
    StableSort(rewards, [](const RewardDescription& a, const RewardDescription& b) { return SortKey(a) < SortKey(b); });
    return rewards;
}

}  // namespace

// RewardsOf uses the result only as a set. The order in which rewards appear comes from SortKey,
// so a new source has to be considered there as well.
std::vector<RewardSource> RewardsState::GetRewardSources(RewardDisplayMode displayMode) {
    using enum RewardSource;
    switch (displayMode) {
        case RewardDisplayMode::SoloArena:
            return {SoloArena};
        case RewardDisplayMode::VsArena:
            return {VersusArena};
        case RewardDisplayMode::SeasonRollover:
            return {SeasonRollover};
        case RewardDisplayMode::BalanceChange:
            return {Refund};
        case RewardDisplayMode::Events:
            return {EventRank, EventWins};
        case RewardDisplayMode::All:
            return {Game,      LevelUp,     Unknown,        Campaign, TwitchDrop, Quest,
                    SoloArena, VersusArena, SeasonRollover, Refund,   EventWins,  EventRank};
        default:
            // Standard ends here. It leaves out both arenas, the season rollover and refunds,
            // which have modes of their own, while event rewards belong to this mode and to
            // Events.
            return {Game, LevelUp, Unknown, Campaign, TwitchDrop, Quest, EventRank, EventWins};
    }
}

bool RewardsState::ShouldEnterRewardsState(const Ref<Rewards>& rewards, RewardDisplayMode displayMode) {
    // A service that isn't ready also gives false, so false doesn't prove that nothing is waiting.
    // WaitForRewards therefore asks only after the fetch has ended.
    if (!rewards || !rewards->IsReady())
        return false;
    for (const RewardDescription& reward : RewardsOf(*rewards, displayMode)) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            // The window of quests hands out their gold and gems itself.
            bool isQuestMoney = reward.source == RewardSource::Quest && (pass.gold > 0 || pass.gems > 0);
            if (pass.rewardContainerType != RewardContainerType::None && !isQuestMoney)
                return true;
        }
    }
    return false;
}

// --- Arriving ---

namespace {

// Travels in the StateInfo and is read again by Enabled. IsOver is written into this same object,
// which is how a return from the packs with the same request can skip the table.
struct RewardsRequest : Record {
    RewardsState::RewardDisplayMode DisplayMode;
    RewardsStateOrigin Origin;
    // Everything was open when the player left for the packs.
    bool IsOver = false;
};

}  // namespace

StateInfo RewardsState::InfoFor(RewardDisplayMode displayMode, RewardsStateOrigin origin) {
    auto request = Make<RewardsRequest>();
    request->DisplayMode = displayMode;
    request->Origin = origin;
    return {.stateName = "RewardsState", .Request = request};
}

// The table outlasts a visit, as ClearTable only empties and deactivates it, so its events are
// connected once here. The window is destroyed each time, and HandleWindowLoaded connects its
// events anew.
void RewardsState::Created() {
    State::Created();
    _rewards3d->OnRewardOpened.Add(this, &RewardsState::HandleOnRewardOpened);
    _rewards3d->OnPageComplete.Add(this, &RewardsState::AllowAdvance);
    _rewards3d->OnCardPackClicked.Add(this, [this] {
        // Noted before ExitState, because leaving clears the table that IsFinished asks. Without a
        // request there is nowhere to keep the note, and a return starts like a first visit.
        if (auto* request = dynamic_cast<RewardsRequest*>(Request.Get()))
            request->IsOver = _rewards3d->IsFinished();
        ExitState(ExitMode::PackOpenState);
    });
    _rewards3d->OnSelectableNavigationUpdated.Add(this, &RewardsState::HandleOnDefaultSelectableRewardReady);
}

void RewardsState::Enabled() {
    _isExiting = false;
    _claimed.clear();
    _unanswered = 0;
    const auto* request = dynamic_cast<const RewardsRequest*>(Request.Get());
    _displayMode = request ? request->DisplayMode : RewardDisplayMode::Standard;
    _origin = request ? request->Origin : RewardsStateOrigin::Unknown;
    // Needs _origin, so it must come after it is set. The destination is fixed on arrival, and
    // changes to the settings during the visit don't move it.
    _completionDestination = ChooseDestination();
    // When everything was already open, neither the window nor the table is brought up, and only a
    // new quest may come before the destination.
    StartRoutine(request && request->IsOver ? GoOn() : WaitForRewards());
}

void RewardsState::Disabled() {
    // At shutdown the window manager may already be gone. After an ordinary exit Leave has cleared
    // the table before, and the second call finds no window any more; this one serves a state that
    // is switched off in another way.
    if (WinManager::Instance() && !IsShuttingDown())
        ClearTable();
}

// Story, events and arenas lead back to themselves, even for a player who is still in onboarding.
// Any other origin goes to onboarding until the main menu is unlocked. After that the last arena
// counts only when a game has just ended: with Versus as the last arena, EndGameState leads to
// VersusArena, but Unknown leads to MainMenu.
auto RewardsState::ChooseDestination() const -> CompletionDestination {
    using enum CompletionDestination;
    const SettingsManager& settings = *SettingsManager::Instance();
    switch (_origin) {
        case RewardsStateOrigin::StoryState:
            return Story;
        case RewardsStateOrigin::EventsState:
            return Events;
        case RewardsStateOrigin::SoloArenaState:
            return SoloArena;
        case RewardsStateOrigin::VersusArenaState:
            return VersusArena;
        default:
            break;
    }
    if (!NewPlayer::CheckProgress_IsMainMenuUnlocked())
        return Onboarding;
    ArenaType arena = _origin == RewardsStateOrigin::EndGameState ? settings.LastArenaType : ArenaType::Unknown;
    return arena == ArenaType::Solo ? SoloArena : arena == ArenaType::Versus ? VersusArena : MainMenu;
}

void RewardsState::HandleWindowLoaded(SceneObject& window) {
    // The window can arrive after the player has left. It is destroyed here because ClearTable
    // only destroys a window that _rewardsWin knows, and this one would stay on the screen.
    if (!IsActiveAndEnabled() || _isExiting)
        return WinManager::Instance()->DestroyWindow(WindowName);
    // A repeated call for the same visit must not connect the handlers twice, or one click would
    // turn two pages.
    if (_rewardsWin)
        return;
    _rewardsWin = window.GetComponent<RewardsWin>();
    WinManager::Instance()->SetWindowAsFirstSibling(window);
    _rewardsWin->OnClickAnywhere.Add(this, &RewardsState::HandleOnNext);
    _rewardsWin->OnCheatAll.Add(this, &RewardsState::HandleOnCheatAll);
    _rewardsWin->QuorrinWin().AddAllowedSelectableParent(&_rewards3d->Object());
}

Routine RewardsState::WaitForRewards() {
    co_await WinManager::Instance()->ShowWindow(WindowName, Bound(this, &RewardsState::HandleWindowLoaded),
                                                {.FadeInOnly = true});
    // The callback has set _rewardsWin by now if the window came up. Without it nothing could be
    // shown or clicked, so the state is left directly.
    if (!_rewardsWin)
        co_return ExitState(ExitMode::CompletionDestination);
    _rewardsWin->SetLoadingActive(true);
    // Both conditions matter: rewards of the last match may still be on their way when no request
    // is running, and a list taken too early would lack them.
    co_await WaitUntil([] { return !RewardsService().WaitingOnMatchRewards() && !IsFetching(RewardsService()); });
    _rewardsWin->SetLoadingActive(false);
    if (!ShouldEnterRewardsState(&RewardsService(), _displayMode)) {
        StartRoutine(GoOn());
        co_return;
    }
    // ClearTable switched the table off at the end of the last visit, so it is switched on before
    // it receives its first page.
    _rewards3d->Object().SetActive(true);
    _rewards3d->SetData(RewardsOf(RewardsService(), _displayMode));
    PlayArenaAnnouncer();
}

void RewardsState::PlayArenaAnnouncer() const {
    const SettingsManager& settings = *SettingsManager::Instance();
    bool isSolo = _origin == RewardsStateOrigin::SoloArenaState;
    if (!isSolo && _origin != RewardsStateOrigin::VersusArenaState)
        return;
    ArenaType arena = isSolo ? ArenaType::Solo : ArenaType::Versus;
    // One sign is enough that the player comes from this arena: it was the last one played, or the
    // previous state had it as its substate. With neither, the announcer stays silent.
    if (settings.LastArenaType != arena &&
        StateMachine()->PreviousStateInfo().subStateName != (isSolo ? "SoloArena" : "VersusArena"))
        return;
    Ptr<ArenaClientInstance> run = ServicesManager::Instance()->Arena->FindRun(arena);
    if (!run || MenuHints::HasAnyVisibleDoinkers())
        return;
    using enum ArenaAudioTriggerType;
    auto [wins, losses] = ArenaScore::GetArenaInstanceTotalWinLossCounts(run);
    // The first tier that fits wins. 1 win gives the lowest, 4 wins the second. With 12 entries in
    // matches, 5 to 11 wins give the third and 12 the last.
    ArenaVOManager::OnEventTriggered(wins < 2                          ? RewardsScreen0To1Wins
                                     : wins < 5                        ? RewardsScreen2To4Wins
                                     : wins < std::ssize(run->matches) ? RewardsScreen5PlusWins
                                                                       : RewardsScreenMaxWins);
}

// --- Opening ---

void RewardsState::HandleOnRewardOpened(RewardContainer& container) {
    // The answer can come after the container or the window has gone. The count goes down before
    // the early return, else ShowLongWait would wait for ever for an answer that has already
    // arrived.
    auto claimed = [this, opened = Ref(&container)](const std::optional<std::vector<AcceptRewardResult>>& results) {
        _unanswered--;
        if (!opened || !_rewardsWin || _isExiting)
            return;
        // After a failure the reward stays at the backend, and comes again another time.
        const AcceptRewardResult* result = results && !results->empty() ? &results->front() : nullptr;
        if (result)
            _rewardsWin->SetContents(*opened, *result);
        // Called with or without a result, because this is what counts the container as opened. If
        // a failed claim skipped it, the page would never be complete and the player could not go
        // on.
        _rewards3d->SetContents(*opened, result, _rewardsWin->GetComponent<IRewardCardGridEventHandler>());
        if (result && (result->gems > 0 || result->tickets > 0))
            StartRoutine(ExplainCurrencies(result->gems > 0, result->tickets > 0));
    };
    // A story scroll lies there alone, and leads on to no other gift.
    if (_rewardsWin && container.GetContainerType() == RewardContainerType::StoryScroll)
        _rewardsWin->UpdateHint(false);
    // Recorded before the request is sent, so that HandleOnCheatAll leaves this pass out even
    // while the service still lists it as unclaimed.
    _claimed.push_back(container.GetRewardId());
    _unanswered++;
    // One routine watches over all open claims. A second container that is opened while it runs
    // only raises the count.
    if (!_waiting.IsRunning())
        _waiting = StartRoutine(ShowLongWait());
    RewardsService().AcceptReward({container.GetRewardId()}, Bound(this, claimed));
}

// Shows the lamp of waiting, but only when the backend takes longer than usual.
Routine RewardsState::ShowLongWait() {
    constexpr float UsualAnswer = 1;
    // A single claim that is answered after 0.4 seconds never lights the lamp. One that takes 2.5
    // seconds shows it from 1 to 2.5.
    co_await WaitSeconds(UsualAnswer);
    if (_rewardsWin)
        _rewardsWin->SetLoadingActive(_unanswered > 0);
    co_await WaitUntil([this] { return _unanswered <= 0; });
    if (_rewardsWin)
        _rewardsWin->SetLoadingActive(false);
}

// The hints are told first, since the wait below looks for the ones they bring up. The window's
// own hint is hidden meanwhile and comes back when no doinker is visible, unless the window has
// gone by then.
Routine RewardsState::ExplainCurrencies(bool hasGems, bool hasTickets) {
    if (hasGems)
        MenuHints::Tell(MenuHints::OnRewardSoulGemShown);
    if (hasTickets)
        MenuHints::Tell(MenuHints::OnRewardTicketShown);
    _rewardsWin->SetHintHidden(true);
    co_await WaitUntil([this] { return !_rewardsWin || !MenuHints::HasAnyVisibleDoinkers(); });
    if (_rewardsWin)
        _rewardsWin->SetHintHidden(false);
}

void RewardsState::AllowAdvance() {
    if (!_rewardsWin)
        return;
    // With another page waiting the player may go on at once. The last page takes the slower way
    // through AllowLeaving, and so does a story that is over, even if other gifts follow it.
    if (_rewards3d->IsFinishedPage() && !_rewards3d->IsStoryOver())
        return _rewardsWin->SetCanAdvance(true);
    StartRoutine(AllowLeaving());
}

// What comes next depends on what is left at the backend, but a slow one doesn't hold the player.
Routine RewardsState::AllowLeaving() {
    // In seconds. A refresh that ends after 0.5 lets the player go on then; one that hasn't ended
    // after 3 is no longer waited for.
    constexpr float LongestWait = 3;
    Answer<> refreshed;
    RewardsService().Refresh(refreshed);
    co_await WaitUntil(
        [refreshed, end = GameTime::Now() + LongestWait] { return refreshed.IsGiven() || GameTime::Now() >= end; });
    if (_rewardsWin)
        _rewardsWin->SetCanAdvance(true);
}

void RewardsState::HandleOnNext() {
    if (!_rewards3d->IsPageComplete())
        return;
    // Taken back before anything else happens, so that a second click can't start GoOn again or
    // skip a page. AllowAdvance gives it back when the next page is complete.
    _rewardsWin->SetCanAdvance(false);
    if (_rewards3d->IsFinished()) {
        StartRoutine(GoOn());
        return;
    }
    // Labels and popups belong to the containers of the old page, so they go before new ones are
    // dropped in the same places.
    _rewardsWin->DestroyClonedWindows();
    _rewards3d->DropPageOfRewards();
}

// Gathers the open passes of every source, not just those that the display mode shows, and claims
// them in a single request.
void RewardsState::HandleOnCheatAll() {
    std::vector<RewardId> ids;
    for (const RewardDescription& reward : RewardsService().RewardDescriptions()) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            const RewardId id{.rewardId = reward.rewardId, .passIndex = pass.rewardPassIndex};
            // The service's own flag lags behind, so passes claimed on this visit are checked as
            // well. A second press then finds an empty list and sends nothing.
            if (!pass.claimed && std::ranges::count(_claimed, id) == 0)
                ids.push_back(id);
        }
    }
    if (ids.empty())
        return;
    _claimed.insert(_claimed.end(), ids.begin(), ids.end());
    // Goes on whatever the answer says. The window is captured so that an answer arriving after it
    // was destroyed starts nothing.
    RewardsService().AcceptReward(ids, Bound(this, [this, window = _rewardsWin](auto&&) {
                                      if (window)
                                          StartRoutine(GoOn());
                                  }));
}

void RewardsState::HandleOnDefaultSelectableRewardReady(const Ref<Selectable>& rewardItem,
                                                        const std::vector<Ref<Selectable>>& bottomRow) {
    if (!_rewardsWin)
        return;
    _rewardsWin->UpdateHint(rewardItem != nullptr);
    Ref<Selectable> onward = _rewardsWin->GetContinueButton();
    // The button links to the middle control of the bottom row, and every control of that row
    // links down to the button. With an empty row it has no neighbours.
    UiSelectableUtils::SetSelectableNavigation(*onward, bottomRow.empty() ? nullptr : bottomRow.front(), nullptr,
                                               nullptr, nullptr);
    for (const Ref<Selectable>& selectable : bottomRow)
        UiSelectableUtils::UpdateSelectableNavigationDown(*selectable, onward);
    // While a container is still closed it gets the selection, otherwise the button does, so that
    // a player without a pointer always has something selected.
    _rewardsWin->QuorrinWin().SelectAsDefault(&(rewardItem ? rewardItem : onward)->Object());
}

// --- Leaving ---

Routine RewardsState::GoOn() {
    // Must be over before ExitState, which stops all routines of this state, this one included.
    co_await TryShowNewOnboardingQuest();
    ExitState(ExitMode::CompletionDestination);
}

Routine RewardsState::TryShowNewOnboardingQuest() {
    if (NewPlayerQuests::HasSeenAllOnboardingQuests())
        co_return;
    {
        // The inner block ends the life of the loading screen as soon as the quests are there,
        // before their window opens.
        const LoadingScreenRequest waiting("RewardsState", {.HasClearBg = true});
        co_await WaitUntil([] { return !IsFetching(*ServicesManager::Instance()->Quests); });
    }
    int32_t quest = NewPlayerQuests::GetNewQuestToShow();
    if (quest == 0)
        co_return;
    auto shown = WinManager::Instance()->ShowWindow("QuestWin");
    co_await shown;
    if (!shown.Value())
        co_return;
    Answer<> finished;
    Ref<QuestWin> window = shown.Value()->GetComponent<QuestWin>();
    window->SetOnComplete(finished);
    window->SetQuestDisplayMode(QuestWin::QuestDisplayMode::AllQuests);
    window->AddNewQuestHash(quest);
    window->UpdateUi();
    // Reported while the window is still open, so the quest counts as seen even if the state is
    // left before the player closes it.
    NewPlayerQuests::OnNewQuestSeen(quest);
    co_await finished;
}

bool RewardsState::OnBack() {
    ExitState(ExitMode::CompletionDestination);
    return true;
}

void RewardsState::ExitState(ExitMode exitMode) {
    // The first call of a visit wins, and Enabled resets the flag. Going back during the fade, for
    // example, changes neither the destination nor the animation.
    if (std::exchange(_isExiting, true))
        return Log::Warning("Exit is being called twice from RewardsState");
    // Stops what still waits for rewards or answers. It has to come before Leave is started, which
    // would otherwise be stopped along with the rest.
    StopAllRoutines();
    StartRoutine(Leave(exitMode));
}

Routine RewardsState::Leave(ExitMode exitMode) {
    if (_rewardsWin) {
        Answer<> hidden;
        AnimationUtils::PlayStandardOutAnimation(_rewardsWin->Object(), {.CompleteCallback = hidden});
        co_await hidden;
    }
    ClearTable();
    // The machine may still be entering this state.
    co_await NextFrame();
    exitMode == ExitMode::PackOpenState ? ChangeState("PackOpenState") : GoToDestination();
}

// Runs on leaving and again when the state is disabled, so each part has to cope with being gone
// already.
void RewardsState::ClearTable() {
    if (_rewardsWin) {
        // The member is emptied first, so code that runs while the window is being destroyed finds
        // none. Its clones go before the window itself.
        std::exchange(_rewardsWin, nullptr)->DestroyClonedWindows();
        WinManager::Instance()->DestroyWindow(WindowName);
    }
    if (_rewards3d) {
        _rewards3d->Clear();
        _rewards3d->Object().SetActive(false);
    }
}

void RewardsState::GoToDestination() {
    using NavId = MainMenuNavData::Id;
    StateMachine()->ClearPreviousStateOnNextStateChange();
    // If the navigation already stands on this section, the state is changed directly. Otherwise
    // the change of section leads there, and the name of the state isn't used.
    auto navigate = [this](NavId navId, const char* state) {
        MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
        if (navigation.MajorNavId() == navId)
            ChangeState(state);
        else
            navigation.SetMajorNavigable(navId, NavId::Invalid, MainMenuNavData::SlideStyle::Normal);
    };
    switch (_completionDestination) {
        case CompletionDestination::Onboarding:
            return NewPlayerGuide::Get().GoToNextState();
        case CompletionDestination::MainMenu:
            return navigate(NavId::Main, "MainMenu");
        case CompletionDestination::Story:
            return ChangeState("StoryState");
        case CompletionDestination::SoloArena:
            return ChangeState("SoloArena");
        case CompletionDestination::VersusArena:
            return ChangeState("VersusArena");
        case CompletionDestination::Events:
            return navigate(NavId::Events, "EventsState");
    }
}
