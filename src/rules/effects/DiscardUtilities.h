#pragma once

#include "rules/history/HistoryItems.h"
#include "rules/state/PlayerState.h"
#include "rules/triggers/TriggerGameState.h"

class ServerCardCatalog;

namespace DiscardUtilities {

int32_t FindPlayerHandSize(const std::vector<PlayerAttribute>& playerAttributes);
int32_t CalculateRequiredDiscardCount(const ServerCardCatalog& catalog, const PlayerState& player);
// Sends the cards to their owners' discard piles, in one step for the clients.
void DiscardCards(const TriggerGameState& gameState, CardSpan discards, int32_t assetHash = -1);
// Discards cards that their owner's full hand can't hold, and says so. `burning`, if given, is the
// item that shows them before they go.
void DiscardFromFullHand(const TriggerGameState& gameState, CardSpan discards, HistoryItemPtr burning = nullptr);

}  // namespace DiscardUtilities
