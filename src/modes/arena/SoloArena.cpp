/*
 * Lays out the solo arena's coins for a run, lets the player pick one as the next match, and plays
 * the sequence that ends the run. UpdateReadyForMatchUi fills the coins at once and leaves the
 * window and the default selection to a routine that waits for the entering animation. A press
 * goes through Choose, which stores the order index that the play button later requests.
 * _lastShownPhase carries the phase of the previous screen, so UpdateReadyForMatchUi must read it
 * before HandleScreenChosen stores the new one.
 */
#include "modes/arena/SoloArena.h"

#include <algorithm>

#include "audio/ArenaVOManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "config/modes/ArenaRanks.h"
#include "engine/Bound.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Selectable.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "modes/arena/ArenaUtils.h"
#include "modes/arena/coins/ArenaMatchCoins.h"
#include "modes/arena/windows/ArenaEndWin.h"
#include "modes/arena/windows/ArenaOpponentsWin.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/ArenaScore.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/input/EventTriggers.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"

DESCRIBE(SoloArena, _timeUntilRewardsVisible, _winAnimOverlap, _chalkLine);

namespace {

// The first list names animator states, which the routines below wait for, and the second names
// triggers they set. A name changed here has to change at those calls as well.
const AnimatorNeeds tokenNeeds("arena/SoloTokens",
                               {"SoloArenaPurchase", "SoloArenaEnter", "EnterIdle", "BossDestruction",
                                "SoloArenaCompleteIdle", "ExitIdle"},
                               {"SoloArenaPurchase", "BossClick", "DestroyBossCoin", "StartCompleteSequence",
                                "SoloArenaExitBack", "SoloArenaExitMatch"});
const AnimatorNeeds rankNeeds("arena/RankCoin", {"RankToken_LevelUp_Idle", "Idle"}, {"StartLevelUp"});

// The player's rank; a smaller number is better.
struct SoloRank {
    int32_t Seen = ArenaRanks::Lowest;
    int32_t Actual = ArenaRanks::Lowest;
};

// Without a solo rating both values stay at Lowest. They are then equal, so PlayEndSequence finds
// no better rank to celebrate.
SoloRank OwnRank() {
    const std::vector<ProfileRating>& ratings = Services().Profile->ProfileDescription().ratings;
    auto rating = std::ranges::find(ratings, ArenaRanks::Solo, &ProfileRating::ratingMode);
    return rating == ratings.end() ? SoloRank() : SoloRank{rating->rankSeen, rating->rank};
}

// Goes by the match's own orderIndex, not by its position in the list. The result can be null,
// which callers check.
const ArenaClientMatch* FindMatch(const ArenaClientInstance& run, int32_t orderIndex) {
    return Lists::Find(run.matches, orderIndex, &ArenaClientMatch::orderIndex);
}

// The boss has the highest order index: with 9 matches it is 8. The cast comes before the
// subtraction, so an empty list gives -1 and not a huge unsigned number.
int32_t BossIndex(const ArenaClientInstance& run) {
    return static_cast<int32_t>(run.matches.size()) - 1;
}

// A missing boss counts as locked. A completed one doesn't, although it can no longer be selected;
// canSelect alone would put the lock back on a boss already fought.
bool IsBossLocked(const ArenaClientInstance& run) {
    const ArenaClientMatch* boss = FindMatch(run, BossIndex(run));
    return !boss || (!boss->canSelect && !boss->completed);
}

bool IsBeaten(const ArenaClientInstance& run, int32_t orderIndex) {
    const ArenaClientMatch* match = FindMatch(run, orderIndex);
    return match && match->wins > 0;
}

}  // namespace

ArenaState::Run SoloArena::GetSoloArenaInstanceData() {
    return Services().Arena->FindRun(ArenaType::Solo);
}

// The reference stays valid after the call because the object is static.
const ArenaState::Kind& SoloArena::OwnKind() const {
    static constexpr Kind Solo{.Type = ArenaType::Solo,
                               .Music = AudioBgMusicTriggerType::SoloArenaState,
                               .MatchType = MatchType::Solo,
                               .MatchMode = MatchMode::SoloArena,
                               .Drafting = Presence::UserPresence::drafting_solodeck,
                               .Rewards = RewardsState::RewardDisplayMode::SoloArena,
                               .Origin = RewardsStateOrigin::SoloArenaState};
    return Solo;
}

void SoloArena::Created() {
    ArenaState::Created();
    // Coins that are switched off at this moment are included, since the handlers are attached
    // only once, here.
    _arenaOpponentCoins = _matchTokens->GetComponentsInChildren<ArenaOpponentCoin>(Inactive::Include);
    _arenaBossCoin = _matchTokens->GetComponentInChildren<ArenaBossCoin>(Inactive::Include);
    _winCoin = _matchTokens->GetComponentInChildren<ArenaWinCoin>(Inactive::Include);
    for (size_t i = 0; i < _arenaOpponentCoins.size(); i++) {
        // Captures the position in _arenaOpponentCoins, not the order index. The coin is asked for
        // its order index when it is pressed, because match data reaches it only later.
        _arenaOpponentCoins[i]->OnPressed.Add(this, [this, i] { HandleOpponentCoinPressed(i); });
        _arenaOpponentCoins[i]->OnSubmitted.Add(this, &SoloArena::HandlePlayButtonPressed);
    }
    _arenaBossCoin->OnPressed.Add(this, &SoloArena::HandleBossCoinPressed);
    _arenaBossCoin->OnSubmitted.Add(this, &SoloArena::HandlePlayButtonPressed);
    _matchTokens->AddComponent<PageRightEventTrigger>()->Handler = [this](UiEvent& event) {
        _arenaOpponentsWin->OnPageRight(event);
    };
}

// Shows the rank the player has already seen, not the actual one. DoEndSequenceRankUpgrade can
// then change the coin from the old rank to the new one in front of the player.
void SoloArena::ShowRankCoin() {
    _playerRankToken->Show(ArenaType::Solo, OwnRank().Seen);
}

void SoloArena::HandleScreenChosen(const Run& run) {
    if (!run)
        return MenuHints::Tell(MenuHints::OnEnterSoloArenaState);
    // Stored only when there is a run; without one the earlier phase is kept.
    _lastShownPhase = run->phase;
    if (run->phase == ArenaPhase::ClassSelection)
        MenuHints::Tell(MenuHints::OnSoloArenaClassSelect);
    else if (run->phase == ArenaPhase::MatchSelection && run->isCompleted)
        NewPlayer::OnSoloArenaComplete();
}

// Keeps the voice quiet while a hint is on the screen. UpdateReadyForMatchUi tells its hints
// before it announces, so a hint that appears at once holds back the line.
void SoloArena::Announce(ArenaAudioTriggerType line) {
    if (!MenuHints::HasAnyVisibleDoinkers())
        ArenaState::Announce(line);
}

void SoloArena::ClearTable() {
    for (const Ref<ArenaOpponentCoin>& coin : _arenaOpponentCoins)
        coin->ToggleSelected(false);
    _arenaBossCoin->ToggleSelected(false);
    _chalkLine->Wipe();
    _winCoin->Hide();
    AudioPlaybackManager::StopEvent(ArenaOpponentCoin::SelectedLoop);
}

// --- The table ---

void SoloArena::UpdateReadyForMatchUi(const Run& run) {
    _winCoin->Hide();
    ShowTokens();
    ShowRankCoin();
    // After a win the player picks a prize, and comes to the table from there.
    const bool comesFromDraft = _lastShownPhase == ArenaPhase::CardSelection;
    // Coming from the prize with the boss open means the lock has to be seen coming off. On a
    // later visit from another phase this is false, and UpdateOpponentCoins simply shows the boss
    // unlocked.
    const bool showBossUnlockAnim = comesFromDraft && !IsBossLocked(*run);
    // Wins equal to the boss index mean that as many matches are won as there are opponents before
    // the boss, such as 8 of 9. This only decides whether to log.
    if (int32_t wins = ArenaScore::GetArenaInstanceTotalWinLossCounts(run).Wins; wins == BossIndex(*run))
        Log::Info(
            Format("SoloArena.UpdateReadyForMatchUi() winCount:{0}, _lastShownPhase:{1}, currentPhase:{2} "
                   "showBossUnlockAnim:{3}",
                   wins, _lastShownPhase, run->phase, showBossUnlockAnim));
    // ToggleBossLock is off when the unlock animation is due, because UpdateOpponentCoins would
    // otherwise set the indicator to unlocked before the animation had begun.
    UpdateOpponentCoins(run, {.AllowCoinClick = true, .ToggleBossLock = !showBossUnlockAnim});
    // The animation begins with the lock, and removes it.
    if (showBossUnlockAnim)
        _arenaBossCoin->ToggleLockedIndicator(true);
    // The icons stay hidden while the boss is locked, and also while its lock is still to be
    // removed by the animation.
    _arenaBossCoin->ToggleAttributeIcons(!showBossUnlockAnim && !IsBossLocked(*run));
    StartRoutine(ShowOpponentsWinAfterEnterAnimFinishes(run, comesFromDraft));

    const std::optional<ArenaAudioTriggerType> line = TakeReturnFromMatchLine(run);
    if (!line)
        return MenuHints::Tell(MenuHints::OnSoloArenaPlayScreenFromNothing);
    if (line == ArenaAudioTriggerType::EnterPlayScreenAfterWin)
        MenuHints::Tell(MenuHints::OnSoloArenaPlayScreenFromWin);
    else
        MenuHints::Tell(MenuHints::OnSoloArenaPlayScreenFromLoss);
    Announce(*line);
}

// Gives each coin its match and links the clickable ones for navigation. PlayEndSequence leaves
// AllowCoinClick off, so the opponent coins take no clicks and nothing is linked.
void SoloArena::UpdateOpponentCoins(const Run& run, CoinOptions options) {
    std::vector<Ref<Selectable>> selectables;
    // Stops at the shorter of the two lists. With 8 coins and 9 matches it covers order indexes 0
    // to 7, and the boss, index 8, is handled after the loop.
    for (size_t i = 0; i < std::min(_arenaOpponentCoins.size(), run->matches.size()); i++) {
        ArenaOpponentCoin& coin = *_arenaOpponentCoins[i];
        const ArenaClientMatch* match = FindMatch(*run, static_cast<int32_t>(i));
        if (!match) {
            Log::Warning(Format(
                "SoloArena.UpdateOpponentCoins() failed to find opponent match data, looking for orderIndex: {0}", i));
            // A coin without a match is disabled and the loop goes on, so one gap in the data
            // doesn't cost the other coins their update.
            coin.ForceDisabled();
            continue;
        }
        coin.UpdateWithMatchData(*match);
        coin.AllowClicks(options.AllowCoinClick);
        if (options.AllowCoinClick && match->canSelect)
            selectables.push_back(coin.GetSelectable());
    }
    if (const ArenaClientMatch* boss = FindMatch(*run, BossIndex(*run))) {
        const bool isLocked = IsBossLocked(*run);
        _arenaBossCoin->Show(*boss, isLocked);
        if (options.ToggleBossLock)
            _arenaBossCoin->ToggleLockedIndicator(isLocked);
        if (options.AllowCoinClick && !isLocked)
            selectables.push_back(_arenaBossCoin->GetSelectable());
    } else {
        Log::Warning(
            Format("SoloArena.UpdateOpponentCoins() failed to find boss match data, looking for orderIndex: {0}",
                   BossIndex(*run)));
    }
    // Runs only when the list is complete, because each coin's neighbours are chosen from the
    // whole list.
    for (const Ref<Selectable>& selectable : selectables)
        UiSelectableUtils::Determine3dSelectableNavigation(selectable, selectables);
}

// Takes the last requested order index as a position among the opponent coins. With 8 coins a boss
// match, index 8, falls outside the range and turns nothing.
void SoloArena::CelebrateWin(const Run& run) {
    const ClientMatchRequest& request = SettingsManager::Instance()->LastRetryMatchRequestData->Request;
    const int32_t last = request.arenaMatchOrderIndex;
    // After a restart or another match, nobody knows any more which coin was won last.
    if (request.matchMode != MatchMode::SoloArena || last < 0 || last >= std::ssize(_arenaOpponentCoins) ||
        !IsBeaten(*run, last))
        return;
    _arenaOpponentCoins[static_cast<size_t>(last)]->TurnOver();
    _arenaOpponentsWin->CelebrateWin();
}

// Holds the run by value, because the caller's reference may be gone by the time the entering
// animation ends.
Routine SoloArena::ShowOpponentsWinAfterEnterAnimFinishes(Run run, bool comesFromDraft) {
    co_await PlayEnterAnimation();
    // Worked out by the same rule as in UpdateReadyForMatchUi, which has put the lock on the boss
    // for this animation. The two conditions must stay alike, or the lock would stay on or the
    // animation would start without it.
    const bool showBossUnlockAnim = comesFromDraft && !IsBossLocked(*run);
    if (showBossUnlockAnim) {
        Log::Info(
            "SoloArena.ShowOpponentsWinAfterEnterAnimFinishes() about to call _arenaBossCoin.StartUnlockAnimation()");
        // The boss becomes the default selection only when its unlock animation reports back.
        // Until then UpdateDefaultOpponentSelection leaves it out.
        _arenaBossCoin->StartUnlockAnimation(Bound(this, [this] {
            _arenaOpponentsWin->QuorrinWin().SelectAsDefault(&_arenaBossCoin->GetSelectable()->Object());
        }));
    }
    ShowOpponentsWin(run, false);
    if (comesFromDraft)
        CelebrateWin(run);
    UpdateDefaultOpponentSelection(showBossUnlockAnim);
}

void SoloArena::UpdateDefaultOpponentSelection(bool showBossUnlockAnim) {
    QuorrinWindow& window = _arenaOpponentsWin->QuorrinWin();
    // The coins lie under _matchTokens and not in the window, so the window has to be told to
    // accept selections from there.
    window.AddAllowedSelectableParent(_matchTokens);
    std::vector<Ref<ArenaMatchCoin>> coins(_arenaOpponentCoins.begin(), _arenaOpponentCoins.end());
    if (!showBossUnlockAnim)
        coins.push_back(_arenaBossCoin);
    // The first interactable coin wins. The boss is last in the list, so it becomes the default
    // only when no opponent can be chosen.
    for (const Ref<ArenaMatchCoin>& coin : coins) {
        if (Ref<Selectable> selectable = coin->GetSelectable(); selectable->IsInteractable())
            return window.SelectAsDefault(&selectable->Object());
    }
    // Finding nothing is expected while the boss is being unlocked, since the callback of that
    // animation makes the selection. It is worth a warning only otherwise.
    if (!showBossUnlockAnim)
        Log::Warning("SoloArena.UpdateDefaultSelection() failed to find a default selection among the coins.");
}

// --- Choosing a match ---

bool SoloArena::IgnoreCoinPresses() const {
    // Presses count only while this state is current, the tokens rest in EnterIdle and the
    // opponents window is up. Presses during the entering or ending animations are dropped.
    return !IsCurrent() || !_tokenAnimator->IsIn("EnterIdle") || !_arenaOpponentsWin->Object().IsActive();
}

void SoloArena::HandleOpponentCoinPressed(size_t coinIndex) {
    // RequireRun is called only for a press that counts, because it tells the player when the run
    // is gone.
    const Run run = IgnoreCoinPresses() ? nullptr : RequireRun("HandleOpponentCoinPressed");
    const ArenaClientMatch* match = run ? FindMatch(*run, _arenaOpponentCoins[coinIndex]->OrderIndex()) : nullptr;
    if (match && match->canSelect)
        Choose(*_arenaOpponentCoins[coinIndex]);
}

void SoloArena::HandleBossCoinPressed() {
    const Run run = IgnoreCoinPresses() ? nullptr : RequireRun("HandleBossCoinPressed");
    const ArenaClientMatch* boss = run ? FindMatch(*run, BossIndex(*run)) : nullptr;
    // There are three outcomes: a selectable boss is chosen, a locked one answers with a sound and
    // a shake of the tokens' BossClick trigger, and a completed one does nothing.
    if (boss && boss->canSelect) {
        Choose(*_arenaBossCoin);
    } else if (boss && !boss->completed) {
        AudioPlaybackManager::PlayGenericEvent("globalui_nodelocked");
        _tokenAnimator->SetTrigger("BossClick");
    }
}

void SoloArena::Choose(ArenaMatchCoin& coin) {
    // HandlePlayButtonPressed passes this value to RequestMatch, so it must be set before the play
    // button is switched on.
    _selectedMatchOrderIndex = coin.OrderIndex();
    _arenaOpponentsWin->TogglePlayButton(true);
    // The chosen coin is skipped here, so that pressing it a second time doesn't switch its
    // selection off and on again.
    for (const Ref<ArenaOpponentCoin>& other : _arenaOpponentCoins) {
        if (other->OrderIndex() != coin.OrderIndex())
            other->ToggleSelected(false);
    }
    coin.ToggleSelected(true);
    _chalkLine->Draw(_playerAvatarCoin->Place(), coin.Place());
}

void SoloArena::HandleMatchRequested() {
    // Switched off before the wait so that a second press can't send another request. WaitForMatch
    // switches it on again if no match comes of it.
    _arenaOpponentsWin->TogglePlayButton(false);
    if (IsCurrent())
        StartRoutine(WaitForMatch());
}

// Takes all presses, because a player on another screen would be pulled into the match from there.
Routine SoloArena::WaitForMatch() {
    const LoadingScreenRequest waiting(Name(), {.HasClearBg = true});
    // Waits for the matching to stop, whether or not a match was found; the check below tells the
    // two apart.
    co_await waiting.For(WaitUntil([] { return !Services().Matching->IsLocalPlayerMatching(); }));
    if (Services().Matching->CurrentMatchReady())
        co_return;
    // Only a player who has waited too long still has a request.
    Services().Matching->MatchRequestCancel();
    _arenaOpponentsWin->TogglePlayButton(true);
}

// --- The end of a run ---

Routine SoloArena::PlayEndSequence(Run run, RoutineWait profileNews) {
    // The rank is read from the profile below, so news still on its way is awaited first. The
    // loading screen request lives only inside this block and is gone before the table is shown.
    if (!profileNews.IsDone()) {
        const LoadingScreenRequest waiting(Name(), {.HasClearBg = true});
        co_await profileNews;
    }
    // Copied before the upgrade sequence marks the ranks as seen, so the comparison further down
    // still has the old value.
    const SoloRank rank = OwnRank();
    _arenaOpponentsWin->ShowForArenaEnd(ArenaType::Solo, ArenaScore::GetArenaInstanceTotalWinLossCounts(run));
    ShowTokens();
    ShowRankCoin();
    UpdateOpponentCoins(run, {.ToggleBossLock = true});
    // BossIndex plus one is the number of matches, which is the count of wins in a run without a
    // loss: 8 + 1 = 9.
    Announce(EndLineFor(run, BossIndex(*run) + 1, ArenaAudioTriggerType::EnterPlayScreenAfterBossWin_SoloOnly));

    // Both branches end with the tokens in EnterIdle, the state from which StartCompleteSequence
    // is set off below.
    if (const ArenaClientMatch* boss = FindMatch(*run, BossIndex(*run)); boss && boss->completed) {
        co_await DestroyBoss();
    } else {
        co_await WaitSeconds(_timeUntilEndWindowVisible);
        co_await _tokenAnimator->WaitUntilIn("EnterIdle");
    }
    _arenaOpponentsWin->Hide();
    _arenaEndWin->ShowCompleteTitle();
    co_await WaitSeconds(_timeUntilWinsCountVisible);
    // Smaller is better: seen 5 and actual 4 plays the upgrade, while an equal or worse rank goes
    // straight on to the wins.
    if (rank.Actual < rank.Seen)
        co_await DoEndSequenceRankUpgrade(rank.Actual);

    const bool hasWon = ArenaScore::GetArenaInstanceTotalWinLossCounts(run).Wins > 0;
    _arenaEndWin->SetHonoured(hasWon);
    // The wins display has to be set up before CollectBeatenCoins, which adds one to it for each
    // coin that arrives.
    _arenaEndWin->InitializeWinsUI(OwnAvatarImage(), rank.Actual);
    _tokenAnimator->SetTrigger("StartCompleteSequence");
    // The lost and unplayed coins leave first, so that only the beaten ones are on the table when
    // the collecting starts.
    co_await RemoveUnbeatenCoins(run);
    co_await _tokenAnimator->WaitUntilIn("SoloArenaCompleteIdle");
    co_await CollectBeatenCoins(run);
    if (hasWon)
        _arenaEndWin->ThrowPlayer();
    co_await WaitSeconds(_timeUntilRewardsVisible);

    // Hides the coins, which would be seen through the fading medal.
    _winCoin->Hide();
    _endWinBackgroundToken->SetActive(false);
    _arenaEndWin->HideCompleteTitle();
    _arenaEndWin->HideWinsUI();
    co_await ArenaUtils::WaitForAudioToFinish();
}

// The icons go when the destruction begins, but the portrait is switched off only when the tokens
// are back in EnterIdle.
Routine SoloArena::DestroyBoss() {
    _tokenAnimator->SetTrigger("DestroyBossCoin");
    co_await _tokenAnimator->WaitUntilIn("BossDestruction");
    _arenaBossCoin->HideAttributeIcons();
    co_await _tokenAnimator->WaitUntilIn("EnterIdle");
    _arenaBossCoin->ToggleAvatarImage(false);
}

Routine SoloArena::DoEndSequenceRankUpgrade(int32_t actualRank) {
    Ref<Animator> animator = _playerRankToken->GetComponent<Animator>();
    // Without an animator the upgrade is skipped, and the end sequence goes on with the wins.
    if (!animator)
        co_return Log::Warning(
            "SoloArena.DoEndSequenceRankUpgrade() got null animator component from _playerRankToken");
    // Lets the line announced at the start of the end sequence finish, so the rank's voice doesn't
    // talk over it.
    co_await ArenaUtils::WaitForAudioToFinish();
    animator->SetTrigger("StartLevelUp");
    co_await animator->WaitUntilIn("RankToken_LevelUp_Idle");
    _arenaEndWin->ShowRankUI(actualRank);
    // The coin has shown the seen rank up to here. It changes while the animation rests in its
    // level-up state.
    _playerRankToken->UpdateToNewRank(actualRank);
    if (!MenuHints::HasAnyVisibleDoinkers())
        ArenaVOManager::OnArenaRankUpgrade(actualRank);
    // Reports the rank as seen only now that it has been shown. The result is ignored, so the
    // sequence doesn't wait for the service.
    if (Ref<Profile> profile = Services().Profile; profile->IsReady())
        profile->SetSeen([](const HTTPUtils::BaseResult&) {});
    co_await animator->WaitUntilIn("Idle");
    co_await ArenaUtils::WaitForAudioToFinish();
    _arenaEndWin->HideRankUI();
    co_await NextFrame();
}

// Starts all the flights before waiting for one, so they run side by side and the routine takes
// about as long as the longest.
Routine SoloArena::RemoveUnbeatenCoins(Run run) {
    std::vector<RoutineHandle> flights;
    for (const Ref<ArenaOpponentCoin>& coin : _arenaOpponentCoins) {
        if (!IsBeaten(*run, coin->OrderIndex()))
            flights.push_back(coin->StartEndAnimation({}));
    }
    if (!IsBeaten(*run, BossIndex(*run)))
        flights.push_back(_arenaBossCoin->StartEndAnimation({}));
    for (const RoutineHandle& flight : flights)
        co_await flight;
}

// Sends the beaten coins to the win coin one after another, overlapping, with the boss last and
// with its own sound.
Routine SoloArena::CollectBeatenCoins(Run run) {
    std::vector<RoutineHandle> flights;
    float delay = 0;
    auto collect = [&](ArenaMatchCoin& coin, const char* sound) {
        // Runs when a coin arrives, long after the lambda around it has returned, so it copies the
        // sound's pointer. That pointer stays valid because the sounds are string literals.
        auto count = Bound(this, [this, sound] {
            _winCoin->PlayWinBurst(sound);
            _arenaEndWin->IncrementWinsUI(1);
        });
        flights.push_back(coin.StartEndAnimation({.IsWin = true, .DelaySeconds = delay, .OnAnimComplete = count}));
        // With flights of 1 second and an overlap of 0.85 the coins start at 0, 0.85 and 1.7
        // seconds, each shortly before the one ahead has landed.
        delay += coin.GetEndWinAnimDuration() * _winAnimOverlap;
    };
    for (const Ref<ArenaOpponentCoin>& coin : _arenaOpponentCoins) {
        if (IsBeaten(*run, coin->OrderIndex()))
            collect(*coin, "ui_Arena_Coin_Up");
    }
    if (IsBeaten(*run, BossIndex(*run)))
        collect(*_arenaBossCoin, "ui_Arena_Coin_Up_Last");
    for (const RoutineHandle& flight : flights)
        co_await flight;
    // The last coin's arrival only starts its burst, so the end of the flights isn't yet the end
    // of the show.
    co_await WaitUntil([this] { return !_winCoin->IsAnimatingBurst(); });
}
