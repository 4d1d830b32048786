#pragma once

#include <unordered_map>

#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"
#include "rules/state/MatchLists.h"

class ServerCardCatalog;

// Describes players to the clients, and tells them when the size of a deck has changed.
class HistoryPlayerDiffLogger {
public:
    // Only says who it is; callers add what they tell.
    static CcgRpc::HistoryPlayer HistoryCreate_MinimalPlayer(const PlayerState& playerState);
    static CcgRpc::HistoryPlayer HistoryCreate_FullStatePlayer(const PlayerState& playerState,
                                                               const ServerCardCatalog& cardCatalog);
    void DiffDeckCountsAndAddToHistoryItem(PlayerSpan playerStates, const ServerCardCatalog& cardCatalog,
                                           CcgRpc::HistoryItem& item);

private:
    std::unordered_map<PlayerUniqueId, int32_t> _previousDeckCounts;
};
