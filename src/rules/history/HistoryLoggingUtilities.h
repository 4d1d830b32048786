#pragma once

#include "rules/history/HistoryItems.h"
#include "rules/state/MatchLists.h"

class HistoryLog;
class ServerCardCatalog;
struct TriggerGameState;

// Nothing without a log.
namespace HistoryLoggingUtilities {

// Brings the clients' copies of the cards up to date without showing anything.
void LogFullCardRefresh(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targets,
                        bool ignoredByClientLog);
// A card begins to die. The acting card may be none.
void LogCardDeath(HistoryLog* log, const ServerCardCatalog& cardCatalog, const ServerCard& dyingCard,
                  const ServerCard* actingCard);
// Adds the item, with the decks that have another size by now.
void AddWithDeckCounts(const TriggerGameState& gameState, HistoryItemPtr item);

}  // namespace HistoryLoggingUtilities
