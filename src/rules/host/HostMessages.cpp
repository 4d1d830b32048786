/*
 * Answers Simulation's requests for history items, floating cards, full game states, spectator
 * updates and replay files with a call to NotBuilt that carries the method's name. No message is
 * put together or sent in these bodies, and neither the clients nor the history passed in are
 * touched. Methods with a result name its type as template argument, so that the call can stand in
 * the return statement.
 */
#include "rules/host/Simulation.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

HistoryItemPtr Simulation::GenerateCardCommandHistoryItem(PlayerUniqueId commandOwner,
                                                          const CcgRpc::CardCommandItem& item) const {
    return NotBuilt<HistoryItemPtr>("Simulation.GenerateCardCommandHistoryItem");
}

void Simulation::AddCurrentCardCommandItemToHistoryLog(PlayerUniqueId commandOwner,
                                                       const CcgRpc::CardCommandItem& item) {
    NotBuilt("Simulation.AddCurrentCardCommandItemToHistoryLog");
}

CcgRpc::FloatingCards Simulation::GenerateFloatingCards() {
    return NotBuilt<CcgRpc::FloatingCards>("Simulation.GenerateFloatingCards");
}

HistoryItemPtr Simulation::GenerateFloatingCardHistoryItem() {
    return NotBuilt<HistoryItemPtr>("Simulation.GenerateFloatingCardHistoryItem");
}

HistoryItemPtr Simulation::GenerateEmptyFloatingCardHistoryItem() {
    return NotBuilt<HistoryItemPtr>("Simulation.GenerateEmptyFloatingCardHistoryItem");
}

void Simulation::SendSequenceHistoryToClients(::HistoryLog::FullGameStateSendRule fullGameStateSendRule,
                                              bool tryEndAllEvents) {
    NotBuilt("Simulation.SendSequenceHistoryToClients");
}

CcgRpc::FullGameState Simulation::CreateFullGameState() const {
    // The state is returned by value, so the complete message type must be known here, not just a
    // forward declaration. The same goes for FloatingCards above.
    return NotBuilt<CcgRpc::FullGameState>("Simulation.CreateFullGameState");
}

void Simulation::SendFullStateToSpecificClient(PlayerServiceClient& client, bool includeHistory) {
    NotBuilt("Simulation.SendFullStateToSpecificClient");
}

void Simulation::SendFullStateAfterReconnect(PlayerServiceClient& client) {
    NotBuilt("Simulation.SendFullStateAfterReconnect");
}

void Simulation::UpdateSpectatorsOnClient(const PlayerState& watchingPlayer) {
    NotBuilt("Simulation.UpdateSpectatorsOnClient");
}

void Simulation::WriteFullReplayFile(const PlayerServiceClient& client, const std::string& filename) const {
    NotBuilt("Simulation.WriteFullReplayFile");
}
