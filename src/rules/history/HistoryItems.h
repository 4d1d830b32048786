#pragma once

#include <cstdint>
#include <memory>

#include "config/match/MatchIds.h"
#include "match/protocol/Messages.h"

class ServerCard;
class ServerCardCatalog;

// Shared with the log: an item may be filled in further after it was added, until the step ends.
using HistoryItemPtr = std::shared_ptr<CcgRpc::HistoryItem>;

// The visual effect is -1 for none.
HistoryItemPtr NewHistoryItem(CcgRpc::HistoryType type, int32_t assetHash = -1);
HistoryItemPtr NewHistoryItem(CcgRpc::HistoryType type, PlayerUniqueId actingPlayer, int32_t assetHash = -1);
// The acting card may be none.
HistoryItemPtr NewHistoryItem(CcgRpc::HistoryType type, const ServerCard* actingCard, int32_t assetHash = -1);

// Append what the clients hear of a card: everything, or who and where it is.
CcgRpc::HistoryCard& AddFullCard(CcgRpc::HistoryItem& item, const ServerCard& card, const ServerCardCatalog& catalog);
CcgRpc::HistoryCard& AddMinimalCard(CcgRpc::HistoryItem& item, const ServerCard& card,
                                    const ServerCardCatalog& catalog);
// Tells the card's health. A card that the item lists already is brought up to date.
void ShowHealth(CcgRpc::HistoryItem& item, const ServerCard& card, const ServerCardCatalog& catalog);
