/*
 * Runs the versus arena's table in two forms, at rest and while an opponent is being sought, and
 * plays the end of a run. A granted request sets _seekingRun and starts the routine in
 * _seekStatus, which polls the matchmaking until a match is ready or the request is gone.
 * EndSearch returns the table to rest, while GiveUpSearch drops the search without touching the
 * table. In the end sequence the token animation itself drives the count of wins, through
 * keyframes that arrive in HandleCoinKeyframe.
 */
#include "modes/arena/VersusArena.h"

#include <algorithm>
#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "audio/KeyframeTriggerFuncs.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/modes/VersusArenaRules.h"
#include "engine/GameTime.h"
#include "engine/motion/Animator.h"
#include "modes/arena/ArenaUtils.h"
#include "modes/arena/coins/ArenaMatchCoins.h"
#include "modes/arena/windows/ArenaEndWin.h"
#include "modes/arena/windows/ArenaOpponentsWin.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/ArenaScore.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "social/ranks/RankedResultWin.h"
#include "ui/ranks/Ranks.h"

DESCRIBE(VersusArena, _arenaOpponentCoin, _defeatedOpponentCoins);

namespace {

// A share of the state's length, from 0 at its start to 1 at its end. WaitToFinishCompleteAnim
// jumps to this point.
constexpr float CompleteAnimFlyAwayNormalizedTime_ = 0.81f;
constexpr float CompleteAnimWaitFlyAwayDuration_ = 1;
constexpr const char* AnimStateVersusComplete_ = "VersusArenaComplete";
constexpr const char* AnimTriggerStartVsComplete_ = "StartVsCompleteSequence";

// States come first and triggers second. Names used again below are constants, so this list and
// the calls can't drift apart.
const AnimatorNeeds needs("arena/VersusTokens",
                          {"SoloArenaPurchase", "SoloArenaEnter", "EnterIdle", AnimStateVersusComplete_, "ExitIdle"},
                          {"SoloArenaPurchase", AnimTriggerStartVsComplete_, "SoloArenaExitBack",
                           "SoloArenaExitMatch"});

}  // namespace

ArenaState::Run VersusArena::GetVersusArenaInstanceData() {
    return Services().Arena->FindRun(ArenaType::Versus);
}

const ArenaState::Kind& VersusArena::OwnKind() const {
    static constexpr Kind Versus{.Type = ArenaType::Versus,
                                 .Music = AudioBgMusicTriggerType::VersusArenaState,
                                 .MatchType = MatchType::Multi,
                                 .MatchMode = MatchMode::VersusArena,
                                 .Drafting = Presence::UserPresence::drafting_versusdeck,
                                 .Rewards = RewardsState::RewardDisplayMode::VsArena,
                                 .Origin = RewardsStateOrigin::VersusArenaState};
    return Versus;
}

void VersusArena::Created() {
    ArenaState::Created();
    _arenaOpponentsWin->OnCancelButtonPressed.Add(this, &VersusArena::HandleCancelButtonPressed);
    // The token animation sends the index of a coin with its keyframes, and the end sequence
    // counts the wins from these.
    _matchTokens->GetComponent<KeyframeTriggerFuncs>()->OnReceiveIntValue.Add(this, &VersusArena::HandleCoinKeyframe);
}

void VersusArena::ShowRankCoin() {
    _playerRankToken->Hide();
}

Routine VersusArena::StartExiting(std::string newState) {
    // On the way to a match the search has succeeded, although the matchmaking doesn't show it yet.
    if (newState != "ExitState")
        GiveUpSearch();
    co_await ArenaState::StartExiting(newState);
}

void VersusArena::ClearTable() {
    // Stopped first, so that the routine doesn't write seeking values into the window after the
    // table is cleared.
    _seekStatus.Stop();
    SetIsLocked(false);
    _arenaOpponentCoin->UpdateWithUnkownOpponent(false);
}

// --- The table ---

void VersusArena::ShowTable(const Run& run, bool isMatchSeeking) {
    // The lock follows the search: it is set while an opponent is sought and taken off when the
    // table is shown at rest.
    SetIsLocked(isMatchSeeking);
    ShowCoins(run, isMatchSeeking);
    // Started and not awaited, so the line below is announced while the tokens may still be
    // entering.
    StartRoutine(ShowOpponentsWinWhenEntered(run, isMatchSeeking));
    if (auto line = TakeReturnFromMatchLine(run))
        Announce(*line);
}

void VersusArena::ShowCoins(const Run& run, bool isMatchSeeking) {
    ShowTokens();
    _playerRankToken->Hide();
    _arenaOpponentCoin->UpdateWithUnkownOpponent(isMatchSeeking);
    int32_t wins = ArenaScore::GetArenaInstanceTotalWinLossCounts(run).Wins;
    // Counts the wins down over the coins: with 3 wins the tests are 3, 2 and 1 above zero, then 0
    // and below, so the first three coins are shown as beaten.
    for (const Ref<ArenaOpponentCoin>& coin : _defeatedOpponentCoins)
        coin->UpdateForVersusArena(wins-- > 0);
}

Routine VersusArena::ShowOpponentsWinWhenEntered(Run run, bool isMatchSeeking) {
    // An active window means the table is only changing between rest and search, so the tokens
    // don't enter again.
    if (!_arenaOpponentsWin->Object().IsActive())
        co_await PlayEnterAnimation();
    ShowOpponentsWin(run, isMatchSeeking);
}

// --- The search ---

void VersusArena::HandlePlayButtonPressed() {
    if (Run run = RequireRun("HandlePlayButtonPressed"))
        RequestMatch(run->matches.empty() ? 0 : run->matches.front().orderIndex);
}

void VersusArena::HandleMatchRequested() {
    if (!IsCurrent())
        return;
    // Kept for the whole search, so that EndSearch still has something to show if the run can't be
    // found later. With no run at all, the request just made is withdrawn.
    _seekingRun = GetVersusArenaInstanceData();
    if (!_seekingRun)
        return Services().Matching->MatchRequestCancel();
    ShowTable(_seekingRun, true);
    OnSubStateChanged("MatchSelection");
    Announce(ArenaAudioTriggerType::ClickPlay_VersusOnly);
    _seekStatus = StartRoutine(UpdateSeekStatusUI());
}

Routine VersusArena::UpdateSeekStatusUI() {
    const double start = GameTime::RealSinceStart();
    // Looks once a second. A ready match ends the loop, and an empty request id means the search
    // ended without one, so the table goes back to rest.
    while (!Services().Matching->CurrentMatchReady()) {
        if (Services().Matching->CurrentMatchRequestId().empty())
            co_return EndSearch();
        _arenaOpponentsWin->SetSeekingStatusValues(static_cast<float>(Services().Matching->EstimatedWaitSeconds()),
                                                   static_cast<float>(GameTime::RealSinceStart() - start));
        co_await WaitSeconds(1);
    }
    // From here the match is found, and cancelling is no longer offered.
    _arenaOpponentsWin->ToggleCancelButton(false);
    // Lets the player leave, in case the match cannot be reached.
    SetIsLocked(false);
}

void VersusArena::HandleCancelButtonPressed() {
    // The match is found: cancelling now would count as giving it up.
    if (Services().Matching->CurrentMatchReady())
        return;
    Services().Matching->MatchRequestCancel();
    // Only tells the player when the run is gone: the search ends all the same.
    RequireRun("HandleCancelButtonPressed");
    EndSearch();
}

void VersusArena::EndSearch() {
    _seekStatus.Stop();
    // Taken and cleared in one step, so a second call for the same search returns below without
    // showing the table again.
    const Run seekingRun = std::exchange(_seekingRun, nullptr);
    if (!seekingRun || !IsCurrent())
        return;
    const Run run = GetVersusArenaInstanceData();
    // Prefers the current data and falls back on the run the search began with.
    ShowTable(run ? run : seekingRun, false);
    OnSubStateChanged("MatchSelection");
}

void VersusArena::GiveUpSearch() {
    // Cleared first: if the status routine is still polling and then calls EndSearch, that finds
    // no run and leaves the table alone.
    _seekingRun = nullptr;
    if (Services().Matching->IsLocalPlayerMatching())
        Services().Matching->MatchRequestCancel();
}

// --- The end of a run ---

Routine VersusArena::PlayEndSequence(Run run, RoutineWait) {
    // The player may have resigned while an opponent was being sought.
    GiveUpSearch();
    const ArenaScore::WinsAndLosses total = ArenaScore::GetArenaInstanceTotalWinLossCounts(run);
    _arenaOpponentsWin->ShowForArenaEnd(ArenaType::Versus, total);
    ShowCoins(run, false);
    Log::Info(Format("VersusArenaEndSequence() matches.Count:{0}, winCount:{1}, lossCount:{2}", run->matches.size(),
                     total.Wins, total.Losses));
    const auto line = EndLineFor(run, MaxVersusArenaWins_, ArenaAudioTriggerType::EnterPlayScreenMaxWins_VersusOnly);
    Log::Info(Format("VersusArenaEndSequence() triggering ArenaAudioTriggerType:{0}", line));
    Announce(line);
    co_await WaitSeconds(_timeUntilEndWindowVisible);

    _arenaOpponentsWin->Hide();
    _arenaEndWin->ShowCompleteTitle();
    co_await WaitSeconds(_timeUntilWinsCountVisible);
    _arenaEndWin->SetHonoured(total.Wins > 0);
    // Must come before the trigger below, because the keyframes of that animation add to this
    // display through HandleCoinKeyframe.
    _arenaEndWin->InitializeWinsUI(OwnAvatarImage());
    _tokenAnimator->SetTrigger(AnimTriggerStartVsComplete_);
    // The coins are counted during this wait. ExitIdle is reached only after the complete
    // animation, including the part that may be skipped.
    co_await _tokenAnimator->WaitUntilIn("ExitIdle");
    _arenaEndWin->HideCompleteTitle();
    _arenaEndWin->HideWinsUI();
    co_await ArenaUtils::WaitForAudioToFinish();
    co_await ShowTopTierResult();
}

void VersusArena::HandleCoinKeyframe(int32_t coinIndex) {
    if (!GetVersusArenaInstanceData())
        return Log::Error(
            "VersusArena KeyframeTriggerFuncs.OnReceiveIntValue() failed to find Versus ArenaClientInstance data");
    const auto coins = static_cast<int32_t>(_defeatedOpponentCoins.size());
    // An index outside the list counts as not won, so the coin after the last one can be asked
    // about without a separate check.
    auto isWon = [&](int32_t i) {
        return i >= 0 && i < coins && _defeatedOpponentCoins[static_cast<size_t>(i)]->Object().IsActiveSelf();
    };
    if (!isWon(coinIndex))
        return;
    _arenaEndWin->IncrementWinsUI(1);
    AudioPlaybackManager::PlayFxSfxAudio("ui_Arena_Coin_Up", 0);
    // With 3 wins, keyframes 0 and 1 stop here because the next coin is won too. Keyframe 2 goes
    // on, since coin 3 isn't.
    if (isWon(coinIndex + 1))
        return;
    // Coins are left over only if the next index is still below both limits. After a full row
    // there is nothing to skip, and the animation runs on by itself.
    if (coinIndex + 1 < std::min(coins, MaxVersusArenaWins_))
        StartRoutine(WaitToFinishCompleteAnim());
    _arenaEndWin->ThrowPlayer();
}

// Skips the flights of the coins that were not won: the animation stands still near its end, and then goes on.
Routine VersusArena::WaitToFinishCompleteAnim() {
    // Stopped before the jump, so the animation holds at the chosen point. The speed has to be set
    // back to 1, or PlayEndSequence would go on waiting for ExitIdle.
    _tokenAnimator->SetSpeed(0);
    _tokenAnimator->Play(AnimStateVersusComplete_, 0, CompleteAnimFlyAwayNormalizedTime_);
    co_await WaitSeconds(CompleteAnimWaitFlyAwayDuration_);
    _tokenAnimator->SetSpeed(1);
}

Routine VersusArena::ShowTopTierResult() {
    Ref<Profile> profile = Services().Profile;
    // The end sequence hasn't waited for the profile, so it is done here. The ratings are read
    // only afterwards, when the answer is in.
    co_await WaitUntil([profile] { return profile->GetResponseStatus() != Profile::ResponseStatus::Waiting; });
    const std::vector<ProfileRating>& ratings = profile->ProfileDescription().ratings;
    auto rating = std::ranges::find(ratings, RankLadders::RANKED_VS_ARENA, &ProfileRating::ratingMode);
    if (rating == ratings.end())
        co_return Log::Info(
            Format("VersusArena end sequence: null rating for ratingMode:{0}", RankLadders::RANKED_VS_ARENA));
    Log::Info(Format("VersusArena end sequence: rating.rank:{0}, rating.rankSeen:{1}", rating->rank, rating->rankSeen));
    // A zero in either value is enough: rank 0 with seen 2 opens the result window, while 3 and 4
    // don't.
    if (rating->rank == 0 || rating->rankSeen == 0)
        co_await RankedResultWin::ShowAfterMatch(true);
}
