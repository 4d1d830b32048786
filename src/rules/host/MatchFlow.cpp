/*
 * Gives the flow of a match its entry points, from the game phase through the start and end of a
 * turn to interrupts and the end of the game. Each method here hands its own dotted name to
 * NotBuilt and does nothing else. None of them reads its parameters or changes the state of the
 * match itself. The methods with a result return whatever NotBuilt yields for that type.
 */
#include "rules/host/Simulation.h"

#include "rules/NotBuilt.h"

void Simulation::ExecuteGamePhase() {
    NotBuilt("Simulation.ExecuteGamePhase");
}

void Simulation::ProcessSequence(TurnState& turnState) {
    NotBuilt("Simulation.ProcessSequence");
}

Simulation::SequenceStatus Simulation::ProcessStartGame(TurnState& turnState) {
    // The type argument names the result, so this form can stand in a return statement; the void
    // methods call the plain form.
    return NotBuilt<Simulation::SequenceStatus>("Simulation.ProcessStartGame");
}

Simulation::SequenceStatus Simulation::ProcessStartTurn(TurnState& turnState) {
    return NotBuilt<Simulation::SequenceStatus>("Simulation.ProcessStartTurn");
}

Simulation::SequenceStatus Simulation::ProcessEndTurn(TurnState& turnState) {
    return NotBuilt<Simulation::SequenceStatus>("Simulation.ProcessEndTurn");
}

Simulation::SequenceStatus Simulation::ProcessCardInterrupt(TurnState& turnState) {
    return NotBuilt<Simulation::SequenceStatus>("Simulation.ProcessCardInterrupt");
}

void Simulation::ProcessGameStartSummons(TurnState& turnState) {
    NotBuilt("Simulation.ProcessGameStartSummons");
}

void Simulation::AddFirstMainLoopTurnState() {
    NotBuilt("Simulation.AddFirstMainLoopTurnState");
}

void Simulation::FlushDeathrattleZone() {
    NotBuilt("Simulation.FlushDeathrattleZone");
}

void Simulation::PayCastingCost(const TriggerGameState& triggerGameState, int32_t manaCost, PlayerUniqueId ownerNetId) {
    NotBuilt("Simulation.PayCastingCost");
}

void Simulation::ProcessDiscards() {
    NotBuilt("Simulation.ProcessDiscards");
}

void Simulation::CheckForRuneBreaks() {
    NotBuilt("Simulation.CheckForRuneBreaks");
}

bool Simulation::AnyQueuedEffectsExist() const {
    return NotBuilt<bool>("Simulation.AnyQueuedEffectsExist");
}

bool Simulation::DidPlayerLose(const std::vector<Ptr<IPlayerRequirement>>& lossConditions, PlayerState& potentialLoser,
                               PlayerState* otherPlayer, ServerCardCatalog& cardCatalog) {
    // The string repeats the class and method by hand, so renaming a method means changing its
    // string too.
    return NotBuilt<bool>("Simulation.DidPlayerLose");
}

void Simulation::EndGame(bool firstLost, bool secondLost) {
    NotBuilt("Simulation.EndGame");
}

void Simulation::OnInterrupt(const CcgRpc::Interrupt& interrupt, PlayerUniqueId playerId) {
    NotBuilt("Simulation.OnInterrupt");
}
