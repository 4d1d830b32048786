#include "rules/host/Simulation.h"

#include "rules/NotBuilt.h"

void Simulation::StartMulligan() {
    NotBuilt("Simulation.StartMulligan");
}

void Simulation::ReportMulliganDecision(const PlayerState& player, MulliganResponse response) {
    NotBuilt("Simulation.ReportMulliganDecision");
}

bool Simulation::IsAllPlayerMulliganDecisionsMade() const {
    return NotBuilt<bool>("Simulation.IsAllPlayerMulliganDecisionsMade");
}

void Simulation::ExecuteMulliganDecision(PlayerState& player) {
    NotBuilt("Simulation.ExecuteMulliganDecision");
}
