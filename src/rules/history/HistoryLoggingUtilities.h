#pragma once

#include "rules/history/HistoryItems.h"
#include "rules/state/MatchLists.h"

struct TriggerGameState;

// Whether the clients' match log tells of a change.
enum class ClientLog { Tells, Ignores };

// These do nothing without a log.
namespace HistoryLoggingUtilities {

// Brings the clients' copies of the cards up to date without showing anything on the board.
void LogFullCardRefresh(const TriggerGameState& gameState, CardSpan targets, ClientLog clientLog);
// A card begins to die. The acting card may be none.
void LogCardDeath(const TriggerGameState& gameState, const ServerCard& dyingCard, const ServerCard* actingCard);
void AddToLog(const TriggerGameState& gameState, HistoryItemPtr item);
// Adds the item, which then also tells the sizes of decks that have changed.
void AddWithDeckCounts(const TriggerGameState& gameState, HistoryItemPtr item);

}  // namespace HistoryLoggingUtilities
