/*
 * Turns a PlayerState into protocol records and works out which deck sizes must be told again. The
 * minimal record holds just the player's id, and both the full state and the deck count diff start
 * from it and add their fields. The diff alone keeps state between calls, in _previousDeckCounts,
 * so the order of the calls decides which history item carries a change. The description of a
 * player is built separately and takes the health from the player's avatar card.
 */
#include "rules/history/HistoryPlayerDiffLogger.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

// Searches AvatarBoard before AvatarDeck, so an avatar on the board wins over one in the deck. The
// result is 0 when neither zone gives a card with this owner, which looks the same as an avatar
// whose health is 0.
static int32_t FindAvatarHealth(PlayerUniqueId player, const ServerCardCatalog& catalog) {
    for (GameZoneName zone : {GameZoneName::AvatarBoard, GameZoneName::AvatarDeck}) {
        auto isOwned = [&](const ServerCard& card) { return card.OwnerNetId == player; };
        if (const ServerCard* avatar = catalog.GetFirstMatchingCard(isOwned, player, zone))
            return avatar->CurrentHealth;
    }
    return 0;
}

CcgRpc::HistoryPlayer HistoryPlayerDiffLogger::HistoryCreate_MinimalPlayer(const PlayerState& playerState) {
    CcgRpc::HistoryPlayer record;
    record.set_player_uid(playerState.NetId.Id);
    return record;
}

CcgRpc::HistoryPlayer HistoryPlayerDiffLogger::HistoryCreate_FullStatePlayer(const PlayerState& playerState,
                                                                             const ServerCardCatalog& cardCatalog) {
    CcgRpc::HistoryPlayer record = HistoryCreate_MinimalPlayer(playerState);
    record.set_is_full_state(true);
    record.set_deck_card_count(cardCatalog.FindCardCountInDeck(playerState.NetId));
    // Goes together with the count. A minimal record sets neither, so a reader can tell a deck of
    // 0 cards from a count that was not told.
    record.set_valid_deck_count(true);
    for (const std::string& name : playerState.AttachedSpectators)
        record.add_spectators(name);
    for (const std::string& name : playerState.AttachedDualSpectators)
        record.add_dual_spectators(name);
    // Names and values travel in two parallel lists, where entry i of one belongs to entry i of
    // the other. Both must be added in the same pass, here and in the loops below.
    for (const PlayerAttribute& attribute : playerState.Attributes) {
        record.add_attribute_names(static_cast<int32_t>(attribute.Name));
        record.add_attribute_values(attribute.Value);
    }
    for (const auto& [name, value] : playerState.RareAttributes) {
        record.add_rare_attribute_names(static_cast<int32_t>(name));
        record.add_rare_attribute_values(value);
    }
    for (const auto& [cardId, level] : playerState.ActionLevels) {
        record.add_action_level_card_ids(cardId);
        record.add_action_level_values(level);
    }
    return record;
}

// Adds a record for a player when the count is new or has changed, and nothing otherwise. With 30
// cards the first call stores and tells 30, a second call with 30 adds nothing, and a third with
// 29 finds 30 stored, replaces it and tells 29.
void HistoryPlayerDiffLogger::DiffDeckCountsAndAddToHistoryItem(PlayerSpan playerStates,
                                                                const ServerCardCatalog& cardCatalog,
                                                                CcgRpc::HistoryItem& item) {
    for (const PlayerState* player : playerStates) {
        int32_t count = cardCatalog.FindCardCountInDeck(player->NetId);
        // An entry that already exists is left as it was, so previous still holds the old count
        // here. For a new player the stored value already equals count, and only isNew makes the
        // first count be told.
        auto [previous, isNew] = _previousDeckCounts.try_emplace(player->NetId, count);
        if (!isNew && previous->second == count)
            continue;
        // From here on the change counts as told. If the caller then drops the item, the clients
        // do not hear of this size until the count changes again.
        previous->second = count;
        CcgRpc::HistoryPlayer& record = *item.add_affected_players_array() = HistoryCreate_MinimalPlayer(*player);
        record.set_deck_card_count(count);
        record.set_valid_deck_count(true);
    }
}

CcgRpc::HistoryPlayerDescription PlayerState::HistoryCreate_FullPlayerDescription(
    const ServerCardCatalog& cardCatalog) const {
    CcgRpc::HistoryPlayerDescription record;
    record.set_player_name(Name);
    record.set_player_instance_id(NetId.Id);
    record.set_ai_opponent_id(AiOpponentReference.resourceId);
    record.set_is_human(IsHuman);
    record.set_rank(Rank);
    record.set_legendrank(LegendRank);
    record.set_arena_bonus_match(ArenaBonusMatch);
    record.set_vo_override(VoAvatarOverride);
    record.set_health(FindAvatarHealth(NetId, cardCatalog));
    record.set_numstartingrunes(QueryAttribute(AttributeType::NumStartingRunes).Value);
    for (const auto& [type, value] : AccountInventory) {
        record.add_inventory_types(type);
        record.add_inventory_values(value);
    }
    for (CardSubtype color : DeckDisplayColors)
        record.add_deck_color_names(static_cast<int32_t>(color));
    return record;
}
