#include "rules/host/Simulation.h"

#include "rules/NotBuilt.h"
#include "rules/triggers/TriggerGameState.h"

Simulation::Simulation() {}

Simulation::~Simulation() {}

void Simulation::Start(std::shared_ptr<TcpNetworkServer> networkServer,
                       const MatchConfiguration::StartInfo& startInfo) {
    NotBuilt("Simulation.Start");
}

void Simulation::Update() {
    NotBuilt("Simulation.Update");
}

void Simulation::Stop() {
    NotBuilt("Simulation.Stop");
}

bool Simulation::TestGameReadyForShutdown() {
    return NotBuilt<bool>("Simulation.TestGameReadyForShutdown");
}

PlayerUniqueId Simulation::GetPlayerUnqiueId(const std::string& secretKey) const {
    return NotBuilt<PlayerUniqueId>("Simulation.GetPlayerUnqiueId");
}

bool Simulation::IsValidAvatarCard(int32_t cardId) {
    return NotBuilt<bool>("Simulation.IsValidAvatarCard");
}

TriggerGameState Simulation::MakeTriggerGameState() {
    return NotBuilt<TriggerGameState>("Simulation.MakeTriggerGameState");
}

void Simulation::CallMatchEndCallback() {
    NotBuilt("Simulation.CallMatchEndCallback");
}

void Simulation::RegisterPlayer(int32_t seat, const MatchConfiguration::StartInfo& startInfo) {
    NotBuilt("Simulation.RegisterPlayer");
}

void Simulation::RegisterDualObservers() {
    NotBuilt("Simulation.RegisterDualObservers");
}
