/*
 * Defines members of HistoryLog whose bodies are a single call to NotBuilt, with the class and
 * method name as text. They do not read their arguments or touch the log, and those with a result
 * return what NotBuilt gives for the type in its template argument. That type has to fit the
 * method's return type, and the text has to be changed by hand when a method is renamed.
 */
#include "rules/history/HistoryLog.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

CcgRpc::HistoryQueue HistoryLog::GenerateHistoryQueue(int32_t firstIndex, int32_t lastIndex,
                                                      const PlayerServiceClient& client,
                                                      FullGameStateSendRule fullGameStateSendRule) const {
    return NotBuilt<CcgRpc::HistoryQueue>("HistoryLog.GenerateHistoryQueue");
}

void HistoryLog::SendUnsentMessages(std::span<PlayerServiceClient* const> clients,
                                    std::span<PlayerServiceClient* const> observerClients,
                                    FullGameStateSendRule fullGameStateSendRule) {
    NotBuilt("HistoryLog.SendUnsentMessages");
}

CcgRpc::HistoryQueue HistoryLog::GenerateFullReplayForPlayer(const PlayerServiceClient& client,
                                                             FullGameStateSendRule fullGameStateSendRule) const {
    return NotBuilt<CcgRpc::HistoryQueue>("HistoryLog.GenerateFullReplayForPlayer");
}

CcgRpc::HistoryQueue HistoryLog::GetCompleteHistoryQueue(const PlayerServiceClient& client) const {
    return NotBuilt<CcgRpc::HistoryQueue>("HistoryLog.GetCompleteHistoryQueue");
}

void HistoryLog::AddPastHistoryToFullState(CcgRpc::FullGameState& fullGameState,
                                           const PlayerServiceClient& client) const {
    NotBuilt("HistoryLog.AddPastHistoryToFullState");
}

bool HistoryLog::IsCardVisibleToMessageRecipient(const CcgRpc::HistoryCard& card, const GameZone& zoneConfig,
                                                 PlayerUniqueId recipientId, PlayerUniqueId actorId,
                                                 SanitizeRule sanitizeRule) {
    return NotBuilt<bool>("HistoryLog.IsCardVisibleToMessageRecipient");
}

void HistoryLog::SanitizeCard(CcgRpc::HistoryCard& card, PlayerUniqueId recipientId, PlayerUniqueId actorId,
                              SanitizeRule sanitizeRule, bool isDualObserver) {
    NotBuilt("HistoryLog.SanitizeCard");
}

void HistoryLog::SanitizeFullGameState(CcgRpc::FullGameState& gameState, PlayerUniqueId recipientId,
                                       bool isDualObserver) {
    NotBuilt("HistoryLog.SanitizeFullGameState");
}

void HistoryLog::SanitizeCardCommandItem(bool ownedByOpponent, CcgRpc::HistoryItem& itemToSanitize,
                                         bool isDualSpectator) {
    NotBuilt("HistoryLog.SanitizeCardCommandItem");
}
