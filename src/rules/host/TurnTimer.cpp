#include "rules/host/Simulation.h"

#include "rules/NotBuilt.h"

void Simulation::PushTurnState(TurnState newState) {
    NotBuilt("Simulation.PushTurnState");
}

TurnState Simulation::PopTurnState() {
    return NotBuilt<TurnState>("Simulation.PopTurnState");
}

void Simulation::GatherCurrentPlayerAndOpponents() {
    NotBuilt("Simulation.GatherCurrentPlayerAndOpponents");
}

void Simulation::AddBonusMilliseconds(int32_t extraBonus) {
    NotBuilt("Simulation.AddBonusMilliseconds");
}

int32_t Simulation::CalcUnusedBonusMilliseconds(const TurnState* turnState) {
    return NotBuilt<int32_t>("Simulation.CalcUnusedBonusMilliseconds");
}

bool Simulation::HasBonusTimeOnStackForOtherPlayer(PlayerUniqueId notThisPlayerId) const {
    return NotBuilt<bool>("Simulation.HasBonusTimeOnStackForOtherPlayer");
}

void Simulation::SetBonusTimeCompleted(PlayerUniqueId playerId, int32_t commandUid) {
    NotBuilt("Simulation.SetBonusTimeCompleted");
}

bool Simulation::IsUsingTimeLimits() const {
    return NotBuilt<bool>("Simulation.IsUsingTimeLimits");
}

int32_t Simulation::GetTimeRemainingMilliseconds(const TurnState& currentState, bool includeLatencySlop) const {
    return NotBuilt<int32_t>("Simulation.GetTimeRemainingMilliseconds");
}

void Simulation::AddTurnTimingToHistoryItem(CcgRpc::HistoryItem& historyItem) const {
    NotBuilt("Simulation.AddTurnTimingToHistoryItem");
}

void Simulation::RefreshClientTurnTimingIfNeeded() {
    NotBuilt("Simulation.RefreshClientTurnTimingIfNeeded");
}

bool Simulation::IsWaitingOnHumanDecision(const TurnState& turnState) const {
    return NotBuilt<bool>("Simulation.IsWaitingOnHumanDecision");
}
