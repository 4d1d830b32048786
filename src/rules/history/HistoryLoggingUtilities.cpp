#include "rules/history/HistoryLoggingUtilities.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/ServerCard.h"
#include "rules/triggers/TriggerGameState.h"

namespace HistoryLoggingUtilities {

void LogFullCardRefresh(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targets,
                        bool ignoredByClientLog) {
    if (!log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_FULL_CARD_REFRESH);
    item->set_ignored_by_client_log(ignoredByClientLog);
    for (const ServerCard* target : targets)
        AddFullCard(*item, *target, cardCatalog);
    log->AddInstant(std::move(item));
}

void LogCardDeath(HistoryLog* log, const ServerCardCatalog& cardCatalog, const ServerCard& dyingCard,
                  const ServerCard* actingCard) {
    if (!log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_LOG_CARD_DEATH, 0);
    item->set_actor_card_net_uid(actingCard ? actingCard->NetUid.Id : CardNetUid::InvalidCardNetUid_);
    AddMinimalCard(*item, dyingCard, cardCatalog);
    log->AddInstant(std::move(item));
}

void AddWithDeckCounts(const TriggerGameState& gameState, HistoryItemPtr item) {
    if (!gameState.Log)
        return;
    gameState.Log->PlayerDiffLogger.DiffDeckCountsAndAddToHistoryItem(gameState.Players, *gameState.CardCatalog, *item);
    gameState.Log->AddInstant(std::move(item));
}

}  // namespace HistoryLoggingUtilities
