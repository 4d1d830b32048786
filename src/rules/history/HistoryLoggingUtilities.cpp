/*
 * Puts card changes into the match's history by building an item, filling it from the card catalog
 * and moving it into the log with AddInstant. The functions reach the log through gameState.Log,
 * and a null pointer there means that nothing is recorded. AddWithDeckCounts first lets the log's
 * own PlayerDiffLogger write into the item and then goes the same way as AddToLog.
 */
#include "rules/history/HistoryLoggingUtilities.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/history/HistoryLog.h"
#include "rules/state/ServerCard.h"
#include "rules/triggers/TriggerGameState.h"

namespace HistoryLoggingUtilities {

void LogFullCardRefresh(const TriggerGameState& gameState, CardSpan targets, ClientLog clientLog) {
    if (!gameState.Log)
        return;
    // An empty span of targets still logs an item, just one without cards.
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_FULL_CARD_REFRESH);
    item->set_ignored_by_client_log(clientLog == ClientLog::Ignores);
    for (const ServerCard* target : targets)
        AddFullCard(*item, *target, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

void LogCardDeath(const TriggerGameState& gameState, const ServerCard& dyingCard, const ServerCard* actingCard) {
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_LOG_CARD_DEATH, actingCard, 0);
    AddMinimalCard(*item, dyingCard, *gameState.CardCatalog);
    gameState.Log->AddInstant(std::move(item));
}

void AddToLog(const TriggerGameState& gameState, HistoryItemPtr item) {
    if (gameState.Log)
        gameState.Log->AddInstant(std::move(item));
}

void AddWithDeckCounts(const TriggerGameState& gameState, HistoryItemPtr item) {
    // The diff has to come before the move below, because afterwards the item no longer belongs to
    // this function. It also updates the counts that the log remembers, so a change goes into one
    // item only.
    if (gameState.Log)
        gameState.Log->PlayerDiffLogger.DiffDeckCountsAndAddToHistoryItem(gameState.Players, *gameState.CardCatalog,
                                                                          *item);
    AddToLog(gameState, std::move(item));
}

}  // namespace HistoryLoggingUtilities
