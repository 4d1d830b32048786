/*
 * Keeps the thinking time of the player who acts, as a base plus a bonus of at most a minute,
 * measured against the stopwatch of a turn state. Start sets the clock when a state goes on the
 * stack and Finish settles it when the state ends, so they work as a pair around one state.
 * Between them, GetTimeRemainingMilliseconds reads the clock and TakeUpdate decides whether its
 * value is due for the clients. Bonus left by a bottom state waits in the timer itself until the
 * next bottom state starts.
 */
#include "rules/host/TurnTimer.h"

#include <algorithm>

#include "base/Log.h"
#include "config/match/GameProperties.h"
#include "rules/host/TurnState.h"
#include "rules/state/PlayerState.h"

static constexpr int32_t LatencyMilliseconds = 2000;
static constexpr int32_t WarningMilliseconds = 25000;

static int32_t ElapsedMilliseconds(const TurnState& state) {
    return static_cast<int32_t>(state.TurnTimerStopwatch->ElapsedMilliseconds());
}

// Copies the numbers but not the stopwatch. They are readings of one particular stopwatch, so both
// states must share it, as Start arranges for nested states of one player.
static void TakeOverClock(TurnState& state, const TurnState& from) {
    state.BaseMillisecondsAllowed = from.BaseMillisecondsAllowed;
    state.TotalTurnMillisecondsAllowed = from.TotalTurnMillisecondsAllowed;
    state.BonusMillisecondsLeft = from.BonusMillisecondsLeft;
    state.BonusMillisecondsStartTime = from.BonusMillisecondsStartTime;
    state.NextPlayerBonusMilliseconds = from.NextPlayerBonusMilliseconds;
    state.TimeWarningSent = from.TimeWarningSent;
    state.ForceTimeUpdate = false;
}

static void StartClock(TurnState& state, int32_t seconds, int32_t bonus) {
    state.TurnTimerStopwatch->Start();
    state.BaseMillisecondsAllowed = seconds * 1000;
    state.BonusMillisecondsLeft = std::min(TurnTimer::MaxBonusMilliseconds_, bonus);
    state.BonusMillisecondsStartTime = 0;
    state.TotalTurnMillisecondsAllowed = state.BaseMillisecondsAllowed + state.BonusMillisecondsLeft;
}

// SetTimes must have come first, because the limits are read through its pointer.
void TurnTimer::Start(TurnState& state, TurnState* below) {
    if (!below) {
        const int32_t seconds = state.Phase == TurnPhase::End        ? _gameProperties->InterruptTimeInSeconds
                                : state.Phase == TurnPhase::Mulligan ? _gameProperties->MulliganTimeInSeconds
                                                                     : _gameProperties->MainPhaseTimeInSeconds;
        // The exchange empties the transfer, so a saved bonus is granted only once.
        return StartClock(state, seconds, std::exchange(_bonusMillisecondTransfer, 0));
    }
    if (state.ActivePlayerIndex == below->ActivePlayerIndex) {
        TakeOverClock(state, *below);
        state.TurnTimerStopwatch = below->TurnTimerStopwatch;
        return;
    }
    // The unused bonus must be worked out before the start reading is cleared, since the
    // calculation needs both. What remains is lent to the other player on top of the bonus already
    // meant for them.
    below->BonusMillisecondsLeft = CalcUnusedBonusMilliseconds(below);
    below->BonusMillisecondsStartTime = 0;
    below->TurnTimerStopwatch->Stop();
    StartClock(state, _gameProperties->InterruptTimeInSeconds,
               below->BonusMillisecondsLeft + below->NextPlayerBonusMilliseconds);
}

void TurnTimer::Finish(const TurnState& state, TurnState* below) {
    const int32_t unused = CalcUnusedBonusMilliseconds(&state);
    if (!below) {
        _bonusMillisecondTransfer = std::min(MaxBonusMilliseconds_, unused + state.NextPlayerBonusMilliseconds);
        return;
    }
    below->TurnTimerStopwatch->Start();
    if (below->ActivePlayerIndex == state.ActivePlayerIndex)
        return TakeOverClock(*below, state);
    // What the other player did not use of the time that was given comes back.
    const int32_t given = below->NextPlayerBonusMilliseconds;
    // The other player spends the owner's bonus first and the given part last. With 10000 given
    // and 30000 unused, the owner gets 20000 back and 10000 stays for the next player; with 6000
    // unused, the owner gets nothing and 6000 stays.
    const bool isLeft = unused - given >= 1;
    below->BonusMillisecondsLeft = isLeft ? unused - given : 0;
    // Counting from the present reading keeps the time spent before the interruption from being
    // charged to the bonus again.
    below->BonusMillisecondsStartTime = isLeft ? ElapsedMilliseconds(*below) : 0;
    below->NextPlayerBonusMilliseconds = std::min(unused, given);
}

int32_t TurnTimer::CalcUnusedBonusMilliseconds(const TurnState* turnState) {
    if (!turnState) {
        Log::Error("Incorrect state in ReclaimUnusedBonusMilliseconds");
        return 0;
    }
    // The bonus is used up before the base time. With 20000 left from reading 5000, a stopwatch at
    // 12000 leaves 13000; once the bonus is spent the result stays at zero.
    return std::max(
        0, turnState->BonusMillisecondsLeft + turnState->BonusMillisecondsStartTime - ElapsedMilliseconds(*turnState));
}

void TurnTimer::DropBonus(TurnState& state) {
    state.BonusMillisecondsLeft = 0;
    state.BonusMillisecondsStartTime = 0;
    state.TotalTurnMillisecondsAllowed = state.BaseMillisecondsAllowed;
    state.TurnTimerStopwatch->Restart();
    // Makes the next TakeUpdate report the new time even if a warning has gone out, and judge
    // afresh whether it is late.
    state.ForceTimeUpdate = true;
}

bool TurnTimer::IsUsingTimeLimits(PlayerSpan players, MatchType matchType, GamePhase phase) const {
    if (_debugPauseTurn || !std::ranges::all_of(players, &PlayerState::IsHuman))
        return false;
    return matchType != MatchType::Challenge || (_usingChallengeTurnTimers && phase != GamePhase::Mulligan);
}

int32_t TurnTimer::GetInitialMilliseconds(const TurnState& state, const PlayerState& player) const {
    return player.TimerPenalty ? _gameProperties->UnderPenaltyTimeInSeconds * 1000 : state.BaseMillisecondsAllowed;
}

int32_t TurnTimer::GetTimeRemainingMilliseconds(const TurnState& state, const PlayerState& player,
                                                bool includeLatencySlop) const {
    // A penalty can only shorten the time. With a base of 75000, a penalty limit of 20 seconds and
    // a total of 95000, the total falls by 55000 to 40000, so the bonus is kept.
    const int32_t penalty = std::min(0, GetInitialMilliseconds(state, player) - state.BaseMillisecondsAllowed);
    return std::max(0, state.TotalTurnMillisecondsAllowed + penalty + (includeLatencySlop ? LatencyMilliseconds : 0) -
                           ElapsedMilliseconds(state));
}

bool TurnTimer::TakeUpdate(TurnState& state, int32_t remaining) {
    const bool isLate = remaining <= WarningMilliseconds;
    if (!state.ForceTimeUpdate && (state.TimeWarningSent || !isLate))
        return false;
    // A forced update with plenty of time left clears the flag, so the warning can go out again
    // later.
    state.TimeWarningSent = isLate;
    state.ForceTimeUpdate = false;
    return true;
}
