#include "rules/history/HistoryPlayerDiffLogger.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"
#include "rules/state/PlayerState.h"

CcgRpc::HistoryPlayer HistoryPlayerDiffLogger::HistoryCreate_MinimalPlayer(const PlayerState& playerState) {
    return NotBuilt<CcgRpc::HistoryPlayer>("HistoryPlayerDiffLogger.HistoryCreate_MinimalPlayer");
}

CcgRpc::HistoryPlayer HistoryPlayerDiffLogger::HistoryCreate_FullStatePlayer(const PlayerState& playerState,
                                                                             const ServerCardCatalog& cardCatalog) {
    return NotBuilt<CcgRpc::HistoryPlayer>("HistoryPlayerDiffLogger.HistoryCreate_FullStatePlayer");
}

void HistoryPlayerDiffLogger::DiffDeckCountsAndAddToHistoryItem(PlayerSpan playerStates,
                                                                const ServerCardCatalog& cardCatalog,
                                                                CcgRpc::HistoryItem& item) {
    NotBuilt("HistoryPlayerDiffLogger.DiffDeckCountsAndAddToHistoryItem");
}

CcgRpc::HistoryPlayerDescription PlayerState::HistoryCreate_FullPlayerDescription(
    const ServerCardCatalog& cardCatalog) const {
    return NotBuilt<CcgRpc::HistoryPlayerDescription>("PlayerState.HistoryCreate_FullPlayerDescription");
}
