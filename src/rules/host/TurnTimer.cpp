#include <algorithm>

#include "base/Log.h"
#include "config/match/GameProperties.h"
#include "config/match/MatchMode.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/host/Simulation.h"

static constexpr int32_t LatencyMilliseconds = 2000;
static constexpr int32_t WarningMilliseconds = 25000;

static int32_t ElapsedMilliseconds(const TurnState& state) {
    return static_cast<int32_t>(state.TurnTimerStopwatch->ElapsedMilliseconds());
}

// Nested states of one player share the clock.
static void TakeOverClock(TurnState& state, const TurnState& from) {
    state.BaseMillisecondsAllowed = from.BaseMillisecondsAllowed;
    state.TotalTurnMillisecondsAllowed = from.TotalTurnMillisecondsAllowed;
    state.BonusMillisecondsLeft = from.BonusMillisecondsLeft;
    state.BonusMillisecondsStartTime = from.BonusMillisecondsStartTime;
    state.NextPlayerBonusMilliseconds = from.NextPlayerBonusMilliseconds;
    state.TimeWarningSent = from.TimeWarningSent;
    state.ForceTimeUpdate = false;
}

// ---- The stack of states ----

void Simulation::PushTurnState(TurnState newState) {
    // Most drawn cards go to the hand without a question. Control passes when one is offered.
    const bool isDraw = newState.CurrentSequence && newState.CurrentSequence->Type == SequenceType::CardInterrupt;
    if (_turnStateStack.empty())
        StartFirstClock(newState);
    else
        StartNestedClock(newState, *_turnStateStack.back());
    _turnStateStack.push_back(std::make_unique<TurnState>(std::move(newState)));
    GatherCurrentPlayerAndOpponents();
    if (!isDraw)
        AnnounceTurnControl();
}

void Simulation::StartFirstClock(TurnState& newState) {
    newState.TurnPlayerIndex = newState.ActivePlayerIndex;
    newState.TurnTimerStopwatch->Start();
    int32_t seconds = _gameProperties->MainPhaseTimeInSeconds;
    if (newState.Phase == TurnPhase::End)
        seconds = _gameProperties->InterruptTimeInSeconds;
    if (newState.Phase == TurnPhase::Mulligan)
        seconds = _gameProperties->MulliganTimeInSeconds;
    newState.BaseMillisecondsAllowed = seconds * 1000;
    newState.BonusMillisecondsLeft = std::min(MaxBonusMilliseconds_, _bonusMillisecondTransfer);
    newState.BonusMillisecondsStartTime = 0;
    newState.TotalTurnMillisecondsAllowed = newState.BaseMillisecondsAllowed + newState.BonusMillisecondsLeft;
    _bonusMillisecondTransfer = 0;
}

void Simulation::StartNestedClock(TurnState& newState, TurnState& top) {
    newState.TurnPlayerIndex = top.TurnPlayerIndex;
    if (newState.ActivePlayerIndex == top.ActivePlayerIndex) {
        TakeOverClock(newState, top);
        newState.TurnTimerStopwatch = top.TurnTimerStopwatch;
        return;
    }
    top.BonusMillisecondsLeft = CalcUnusedBonusMilliseconds(&top);
    top.BonusMillisecondsStartTime = 0;
    top.TurnTimerStopwatch->Stop();

    newState.TurnTimerStopwatch->Start();
    newState.BaseMillisecondsAllowed = _gameProperties->InterruptTimeInSeconds * 1000;
    newState.BonusMillisecondsLeft =
        std::min(MaxBonusMilliseconds_, top.BonusMillisecondsLeft + top.NextPlayerBonusMilliseconds);
    newState.BonusMillisecondsStartTime = 0;
    newState.TotalTurnMillisecondsAllowed = newState.BaseMillisecondsAllowed + newState.BonusMillisecondsLeft;
}

TurnState Simulation::PopTurnState() {
    TurnState popped = std::move(*_turnStateStack.back());
    _turnStateStack.pop_back();
    const int32_t unused = CalcUnusedBonusMilliseconds(&popped);
    if (_turnStateStack.empty()) {
        _bonusMillisecondTransfer = std::min(MaxBonusMilliseconds_, unused + popped.NextPlayerBonusMilliseconds);
        return popped;
    }

    GatherCurrentPlayerAndOpponents();
    TurnState& top = *_turnStateStack.back();
    top.TurnTimerStopwatch->Start();
    if (top.ActivePlayerIndex == popped.ActivePlayerIndex) {
        TakeOverClock(top, popped);
    } else {
        // What the other player did not use of the time that was given comes back.
        const int32_t given = top.NextPlayerBonusMilliseconds;
        const bool isLeft = unused - given >= 1;
        top.BonusMillisecondsLeft = isLeft ? unused - given : 0;
        top.BonusMillisecondsStartTime = isLeft ? ElapsedMilliseconds(top) : 0;
        top.NextPlayerBonusMilliseconds = std::min(unused, given);
    }
    AnnounceTurnControl();
    return popped;
}

void Simulation::GatherCurrentPlayerAndOpponents() {
    CurrentPlayer = Players[static_cast<size_t>(_turnStateStack.back()->ActivePlayerIndex)];
    CurrentOpponents.clear();
    std::ranges::copy_if(Players, std::back_inserter(CurrentOpponents),
                         [&](const PlayerState* player) { return player != CurrentPlayer; });
}

void Simulation::AnnounceTurnControl() {
    if (std::exchange(_playerInControl, CurrentPlayer) == CurrentPlayer)
        return;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_SET_TURN_CONTROL, .ActingPlayer = CurrentPlayer->NetId});
    HistoryLog.EndEvent();
}

// ---- Bonus time ----

void Simulation::AddBonusMilliseconds(int32_t extraBonus) {
    if (TurnState* top = GetTopTurnState())
        top->NextPlayerBonusMilliseconds += extraBonus;
}

int32_t Simulation::CalcUnusedBonusMilliseconds(const TurnState* turnState) {
    if (!turnState) {
        Log::Error("Incorrect state in ReclaimUnusedBonusMilliseconds");
        return 0;
    }
    return std::max(
        0, turnState->BonusMillisecondsLeft + turnState->BonusMillisecondsStartTime - ElapsedMilliseconds(*turnState));
}

bool Simulation::HasBonusTimeOnStackForOtherPlayer(PlayerUniqueId notThisPlayerId) const {
    for (auto state = _turnStateStack.rbegin(); state != _turnStateStack.rend(); ++state) {
        if (Players[static_cast<size_t>((*state)->ActivePlayerIndex)]->NetId != notThisPlayerId)
            return (*state)->BonusMillisecondsLeft > 0;
    }
    return false;
}

void Simulation::SetBonusTimeCompleted(PlayerUniqueId playerId, int32_t commandUid) {
    TurnState* top = GetTopTurnState();
    if (!top || CurrentPlayer->NetId != playerId || !top->CurrentCommandItem ||
        !top->CurrentCommandItem->has_command_list() ||
        top->CurrentCommandItem->command_list().list_uid() != commandUid ||
        HasBonusTimeOnStackForOtherPlayer(playerId) || CalcUnusedBonusMilliseconds(top) <= 0)
        return;
    top->BonusMillisecondsLeft = 0;
    top->BonusMillisecondsStartTime = 0;
    top->TotalTurnMillisecondsAllowed = top->BaseMillisecondsAllowed;
    top->TurnTimerStopwatch->Restart();
    top->ForceTimeUpdate = true;
}

// ---- Time left ----

bool Simulation::IsUsingTimeLimits() const {
    if (_debugPauseTurn || !std::ranges::all_of(Players, &PlayerState::IsHuman))
        return false;
    return _matchType != MatchType::Challenge ||
           (_usingChallengeTurnTimers && _gameState.GamePhase != GamePhase::Mulligan);
}

int32_t Simulation::GetInitialMilliseconds(const TurnState& state) const {
    return Players[static_cast<size_t>(state.ActivePlayerIndex)]->TimerPenalty
               ? _gameProperties->UnderPenaltyTimeInSeconds * 1000
               : state.BaseMillisecondsAllowed;
}

int32_t Simulation::GetTimeRemainingMilliseconds(const TurnState& currentState, bool includeLatencySlop) const {
    int32_t allowed = currentState.TotalTurnMillisecondsAllowed;
    const int32_t penalty = _gameProperties->UnderPenaltyTimeInSeconds * 1000;
    if (Players[static_cast<size_t>(currentState.ActivePlayerIndex)]->TimerPenalty &&
        penalty < currentState.BaseMillisecondsAllowed)
        allowed += penalty - currentState.BaseMillisecondsAllowed;
    return std::max(0, allowed + (includeLatencySlop ? LatencyMilliseconds : 0) - ElapsedMilliseconds(currentState));
}

void Simulation::AddTurnTimingToHistoryItem(CcgRpc::HistoryItem& historyItem) const {
    if (_turnStateStack.empty() || !IsUsingTimeLimits())
        return;
    const TurnState& top = *_turnStateStack.back();
    historyItem.set_time_remaining_milliseconds_update(GetTimeRemainingMilliseconds(top, false));
    historyItem.set_initial_allowed_milliseconds_update(GetInitialMilliseconds(top));
}

void Simulation::RefreshClientTurnTimingIfNeeded() {
    TurnState* top = GetTopTurnState();
    if (!top || _gameState.GamePhase == GamePhase::Results || !IsUsingTimeLimits() ||
        (top->TimeWarningSent && !top->ForceTimeUpdate))
        return;
    const int32_t remaining = GetTimeRemainingMilliseconds(*top, false);
    if (remaining > WarningMilliseconds && !top->ForceTimeUpdate)
        return;
    top->TimeWarningSent = remaining <= WarningMilliseconds;
    top->ForceTimeUpdate = false;

    HistoryItemPtr item = NewHistoryItem(CcgRpc::TURN_TIMER_UPDATE);
    item->set_acting_player_instance_id(CurrentPlayer->NetId.Id);
    item->set_initial_allowed_milliseconds_update(GetInitialMilliseconds(*top));
    item->set_time_remaining_milliseconds_update(remaining);
    HistoryLog.AddTurnTimingItem(std::move(item));
    SendUnsentHistory(::HistoryLog::FullGameStateSendRule::Exclude);
}

bool Simulation::IsWaitingOnHumanDecision(const TurnState& turnState) const {
    return IsWaitingOnPlayerDecision(turnState) && (CurrentPlayer->IsHuman || _disableAiDecisions);
}
