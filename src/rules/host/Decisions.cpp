/*
 * Ends each of Simulation's decision steps, from choosing and checking a decision to carrying it
 * out by kind, in a report that names the step. The bodies read neither their parameters nor the
 * state of the match, and they push or pop nothing themselves. All but one go through NotBuilt,
 * with the return type as template argument where a value is due; CreateAndPushDecisionState
 * throws std::logic_error itself.
 */
#include "rules/host/Simulation.h"

#include "rules/NotBuilt.h"

void Simulation::SelectDecision(TurnState& currentState, std::shared_ptr<const CcgRpc::Decision> decision) {
    NotBuilt("Simulation.SelectDecision");
}

bool Simulation::ValidateDecision(const CcgRpc::Decision& decision, const CcgRpc::CardCommandList& commandList) {
    return NotBuilt<bool>("Simulation.ValidateDecision");
}

std::shared_ptr<const CcgRpc::Decision> Simulation::GetPlayerDecision(TurnState& turnState) {
    return NotBuilt<std::shared_ptr<const CcgRpc::Decision>>("Simulation.GetPlayerDecision");
}

std::shared_ptr<const CcgRpc::Decision> Simulation::CheckForAutoDecision(TurnState& turnState,
                                                                         const TriggerContext& context) {
    return NotBuilt<std::shared_ptr<const CcgRpc::Decision>>("Simulation.CheckForAutoDecision");
}

TurnState& Simulation::CreateAndPushDecisionState(TurnState& turnState, const TriggerContext& context) {
    // The return type is a reference, which needs a living TurnState to bind to, so no temporary
    // value could be handed back. The exception leaves before anything is pushed, and turnState
    // stays as it was.
    throw std::logic_error("Not built: Simulation.CreateAndPushDecisionState");
}

void Simulation::PopDecisionState(const TriggerContext& context) {
    NotBuilt("Simulation.PopDecisionState");
}

TriggerContext Simulation::GetAiEffectContext() const {
    return NotBuilt<TriggerContext>("Simulation.GetAiEffectContext");
}

Simulation::DecisionStatus Simulation::ProcessDecision(TurnState& turnState, const CcgRpc::Decision& decision) {
    // No handler is picked by the kind of decision here, so the Process methods below are not
    // reached through this one.
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessDecision");
}

Simulation::DecisionStatus Simulation::ProcessPlayCard(TurnState& turnState, const CcgRpc::Decision& decision) {
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessPlayCard");
}

Simulation::DecisionStatus Simulation::ProcessBetray(TurnState& turnState, const CcgRpc::Decision& decision) {
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessBetray");
}

Simulation::DecisionStatus Simulation::ProcessAttack(TurnState& turnState, const CcgRpc::Decision& decision) {
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessAttack");
}

Simulation::DecisionStatus Simulation::ProcessActivate(TurnState& turnState, const CcgRpc::Decision& decision) {
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessActivate");
}

Simulation::DecisionStatus Simulation::ProcessRing(TurnState& turnState, const CcgRpc::Decision& decision) {
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessRing");
}

Simulation::DecisionStatus Simulation::ProcessToHand(TurnState& turnState, const CcgRpc::Decision& decision) {
    return NotBuilt<Simulation::DecisionStatus>("Simulation.ProcessToHand");
}
