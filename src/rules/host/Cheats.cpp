#include "rules/host/Simulation.h"

#include "rules/NotBuilt.h"

void Simulation::OnCheatRequest(const CcgCheat::CheatRequest& request, PlayerUniqueId fromPlayerId) {
    NotBuilt("Simulation.OnCheatRequest");
}
