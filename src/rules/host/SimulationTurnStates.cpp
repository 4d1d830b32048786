// Who acts, and how long.

#include <algorithm>

#include "match/protocol/PlayerService.pb.h"
#include "rules/host/Simulation.h"

// ---- The stack of states ----

void Simulation::PushTurnState(TurnState newState) {
    // Most drawn cards go to the hand without a question. Control passes when one is offered.
    const bool isDraw = newState.CurrentSequence && newState.CurrentSequence->Type == SequenceType::CardInterrupt;
    // The state beneath is read before the push, while it is still the top. A nested state keeps
    // the owner of the turn: when seat 1 must choose during seat 0's turn, ActivePlayerIndex is 1
    // but TurnPlayerIndex stays 0, and BeginNextTurn counts on from the latter.
    TurnState* below = GetTopTurnState();
    newState.TurnPlayerIndex = below ? below->TurnPlayerIndex : newState.ActivePlayerIndex;
    // The timer must see the new state before the next line moves its contents away.
    _turnTimer.Start(newState, below);
    _turnStateStack.push_back(std::make_unique<TurnState>(std::move(newState)));
    GatherCurrentPlayerAndOpponents();
    if (!isDraw)
        AnnounceTurnControl();
}

// The stack must not be empty. The state is moved out before its slot is destroyed, so the caller
// can still read it.
TurnState Simulation::PopTurnState() {
    TurnState popped = std::move(*_turnStateStack.back());
    _turnStateStack.pop_back();
    _turnTimer.Finish(popped, GetTopTurnState());
    // After the last state is popped, CurrentPlayer and CurrentOpponents keep their old values
    // until the next push.
    if (!_turnStateStack.empty()) {
        GatherCurrentPlayerAndOpponents();
        AnnounceTurnControl();
    }
    return popped;
}

void Simulation::GatherCurrentPlayerAndOpponents() {
    CurrentPlayer = Players[static_cast<size_t>(_turnStateStack.back()->ActivePlayerIndex)];
    CurrentOpponents.clear();
    std::ranges::copy_if(Players, std::back_inserter(CurrentOpponents),
                         [&](const PlayerState* player) { return player != CurrentPlayer; });
}

void Simulation::AnnounceTurnControl() {
    // The exchange stores the new holder and compares the old one in a single step, so two states
    // in a row for one player log one event. A skipped draw leaves the stored player as it was.
    if (std::exchange(_playerInControl, CurrentPlayer) == CurrentPlayer)
        return;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_SET_TURN_CONTROL, .ActingPlayer = CurrentPlayer->NetId});
    HistoryLog.EndEvent();
}

// ---- Time ----

bool Simulation::HasBonusTimeOnStackForOtherPlayerRecursive(PlayerUniqueId notThisPlayerId) const {
    // The search runs from the top down and stops at the first state of another player. If that
    // one has no bonus left, the answer is false, even if a deeper state has some.
    for (auto state = _turnStateStack.rbegin(); state != _turnStateStack.rend(); ++state) {
        if (ActingPlayer(**state).NetId != notThisPlayerId)
            return (*state)->BonusMillisecondsLeft > 0;
    }
    return false;
}

void Simulation::SetBonusTimeCompleted(PlayerUniqueId playerId, int32_t commandUid) {
    TurnState* top = GetTopTurnState();
    if (!top || !top->CurrentCommandItem || CurrentPlayer->NetId != playerId)
        return;
    // The list uid ties the message to the offer now open, so a late one about an earlier offer
    // changes nothing.
    const CcgRpc::CardCommandItem& offer = *top->CurrentCommandItem;
    const bool isForThisOffer = offer.has_command_list() && offer.command_list().list_uid() == commandUid;
    if (isForThisOffer && !HasBonusTimeOnStackForOtherPlayerRecursive(playerId) && CalcUnusedBonusMilliseconds(top) > 0)
        TurnTimer::DropBonus(*top);
}

const PlayerState& Simulation::ActingPlayer(const TurnState& state) const {
    return *Players[static_cast<size_t>(state.ActivePlayerIndex)];
}

bool Simulation::IsUsingTimeLimits() const {
    return _turnTimer.IsUsingTimeLimits(Players, _matchType, _gameState.GamePhase);
}

int32_t Simulation::GetTimeRemainingMilliseconds(const TurnState& currentState, bool includeLatencySlop) const {
    return _turnTimer.GetTimeRemainingMilliseconds(currentState, ActingPlayer(currentState), includeLatencySlop);
}

bool Simulation::IsTimeUp(const TurnState& currentState) const {
    return IsUsingTimeLimits() && GetTimeRemainingMilliseconds(currentState, true) == 0;
}

void Simulation::AddTurnTimingToHistoryItem(CcgRpc::HistoryItem& historyItem) const {
    if (_turnStateStack.empty() || !IsUsingTimeLimits())
        return;
    const TurnState& top = *_turnStateStack.back();
    historyItem.set_time_remaining_milliseconds_update(GetTimeRemainingMilliseconds(top));
    historyItem.set_initial_allowed_milliseconds_update(_turnTimer.GetInitialMilliseconds(top, ActingPlayer(top)));
}

void Simulation::RefreshClientTurnTimingIfNeeded() {
    TurnState* top = GetTopTurnState();
    // The null test comes first because the later tests read the state.
    if (!top || IsGameOver() || !IsUsingTimeLimits() ||
        !TurnTimer::TakeUpdate(*top, GetTimeRemainingMilliseconds(*top)))
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::TURN_TIMER_UPDATE);
    item->set_acting_player_instance_id(CurrentPlayer->NetId.Id);
    AddTurnTimingToHistoryItem(*item);
    HistoryLog.AddTurnTimingItem(std::move(item));
    // The leading colons reach the type, which the member of the same name hides here.
    SendUnsentHistory(::HistoryLog::FullGameStateSendRule::Exclude);
}

// With AI decisions disabled, an AI seat counts as human. The player is taken from CurrentPlayer,
// so the state passed should be the top one.
bool Simulation::IsWaitingOnHumanDecision(const TurnState& turnState) const {
    return IsWaitingOnPlayerDecision(turnState) && (CurrentPlayer->IsHuman || _disableAiDecisions);
}
