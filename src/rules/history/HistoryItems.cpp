/*
 * Creates history items and adds records of cards to them. The overloads for a player or a card
 * build on the plain one, which sets the type and the effect. Records are added at the end of the
 * item's list, and the reference returned points into that list, so the caller can go on filling
 * the record in place.
 */
#include "rules/history/HistoryItems.h"

#include <algorithm>

#include "base/Lists.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCard.h"

HistoryItemPtr NewHistoryItem(CcgRpc::HistoryType type, int32_t assetHash) {
    auto item = std::make_shared<CcgRpc::HistoryItem>();
    item->set_type(type);
    item->set_asset_hash(assetHash);
    return item;
}

HistoryItemPtr NewHistoryItem(CcgRpc::HistoryType type, PlayerUniqueId actingPlayer, int32_t assetHash) {
    HistoryItemPtr item = NewHistoryItem(type, assetHash);
    item->set_acting_player_instance_id(actingPlayer.Id);
    return item;
}

HistoryItemPtr NewHistoryItem(CcgRpc::HistoryType type, const ServerCard* actingCard, int32_t assetHash) {
    HistoryItemPtr item = NewHistoryItem(type, assetHash);
    // Without a card the actor field stays unset, as the plain overload leaves it.
    if (actingCard)
        item->set_actor_card_net_uid(actingCard->NetUid.Id);
    return item;
}

CcgRpc::HistoryCard& AddFullCard(CcgRpc::HistoryItem& item, const ServerCard& card, const ServerCardCatalog& catalog) {
    return *item.add_affected_cards_array() = card.HistoryCreate_FullStateCard(catalog);
}

CcgRpc::HistoryCard& AddMinimalCard(CcgRpc::HistoryItem& item, const ServerCard& card,
                                    const ServerCardCatalog& catalog) {
    return *item.add_affected_cards_array() = card.HistoryCreate_MinimalCard(catalog);
}

// Names and values are two parallel lists, so a pair shares one index and both must grow together.
// With the names 5 and 9 listed, a value for 9 replaces the value at index 1; a value for 6 is
// added to both lists at index 2.
static void ShowAttribute(CcgRpc::HistoryCard& record, AttributeType name, int32_t value) {
    const auto& names = record.affected_attribute_name();
    if (int listed = Lists::IndexOf(names, static_cast<int32_t>(name)); listed >= 0)
        return record.set_affected_attribute_value(listed, value);
    record.add_affected_attribute_name(static_cast<int32_t>(name));
    record.add_affected_attribute_value(value);
}

void ShowHealth(CcgRpc::HistoryItem& item, const ServerCard& card, const ServerCardCatalog& catalog) {
    auto& cards = *item.mutable_affected_cards_array();
    // Looking the card up by its id first keeps it from being listed twice when its health changes
    // again within one item.
    auto listed = std::ranges::find(cards, card.NetUid.Id, &CcgRpc::HistoryCard::card_net_uid);
    CcgRpc::HistoryCard& record = listed == cards.end() ? AddMinimalCard(item, card, catalog) : *listed;
    record.set_current_health(card.CurrentHealth);
    record.set_use_current_health(true);
    if (const auto wounded = card.QueryAttribute(AttributeType::Wounded); wounded.HasAttribute)
        ShowAttribute(record, AttributeType::Wounded, wounded.Value);
}
