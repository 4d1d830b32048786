/*
 * Checks what clients are told about cards: the state of a whole match, the record of one card,
 * the visual effect for an action and the sizes of the decks. A full state is put together from
 * the zones of a TestMatch and given to a HistoryLog, which hands out a different view for each
 * kind of seat. Describe turns such a view into text, so that a whole match compares as one
 * string. The other tests read the records straight from the cards or from the logger of deck
 * sizes.
 */
#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/history/HistoryPlayerDiffLogger.h"
#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;
using enum AttributeType;

namespace {

// "Hand: Spark, ?" for each zone that holds cards. Cards without a face are "?", empty places "-".
std::string Describe(const CcgRpc::FullPlayerState& player, const GameConfiguration& content) {
    std::string text;
    for (const CcgRpc::NetDynamicGameZone& zone : player.dynamic_game_zones()) {
        std::string cards;
        for (const CcgRpc::MessageDynamicCardLane& lane : zone.lanes()) {
            for (const CcgRpc::HistoryCard& card : lane.cards()) {
                cards += cards.empty() ? "" : ", ";
                // The order of the checks matters: an empty place has to be recognised by its
                // missing net uid before the card id is looked at, or it could pass for a hidden
                // card. Content is searched only for a card that has an id.
                cards += card.card_net_uid() == 0 ? "-"
                         : card.card_id() == 0    ? "?"
                                                  : content.FindCardById(card.card_id())->Name;
            }
        }
        // A zone without entries is left out, but one with nothing but empty places is listed, as
        // "-, -, -, -".
        if (!cards.empty())
            text += ToString(static_cast<GameZoneName>(zone.zone_name())) + ": " + cards + "\n";
    }
    return text;
}

TEST(CardHistory, OneMatchLooksDifferentToEachRecipient) {
    TestMatch match;
    for (PlayerState* player : match.State().Players) {
        match.Put("Wolf", *player);
        match.Put("Spark", *player, GameZoneName::Hand);
        match.Put("Bear", *player, GameZoneName::Deck);
    }
    // Between the banner and the shrine, a place is free.
    match.Put("Banner");
    // Takes the second place and then leaves for the hand. The Shrine keeps the third place, which
    // gives "Banner, -, Shrine, -", and the hand becomes "Spark, Banner".
    ServerCard& gone = match.Put("Banner");
    match.Put("Shrine");
    match.Move(gone, GameZoneType::Hand);

    HistoryItemPtr item = NewHistoryItem(CcgRpc::FULL_GAME_STATE);
    for (const PlayerState* player : match.State().Players) {
        CcgRpc::FullPlayerState& record = *item->mutable_full_game_state()->add_player_states();
        for (const CcgRpc::NetDynamicGameZone& zone : match.Cards.GetNetDynamicGameZones(*player)) {
            int32_t cards = 0;
            for (const CcgRpc::MessageDynamicCardLane& lane : zone.lanes())
                cards += lane.cards_size();
            EXPECT_EQ(cards, zone.total_card_count()) << "Only copies for a recipient leave out hidden zones.";
            *record.add_dynamic_game_zones() = zone;
        }
    }
    // Keeps the state in the queue, where the loop below expects it as the single item.
    item->mutable_full_game_state()->set_never_exclude(true);
    HistoryLog log;
    log.AddFullGameState(item);

    const std::string myBoard = "CreatureBoard: Wolf\nAvatarBoard: Hero\n";
    const std::string mySupports = "SupportBoard: Banner, -, Shrine, -\n";
    const std::string theirBoard = "CreatureBoard: Wolf\nAvatarBoard: Rival\n";
    const std::string theirSupports = "SupportBoard: -, -, -, -\n";
    // A hidden hand still tells its size: two cards become "?, ?". The decks hold a Bear for each
    // player, yet they appear in none of the expected texts.
    const std::string toMe = myBoard + "Hand: Spark, Banner\n" + mySupports + theirBoard + "Hand: ?\n" + theirSupports;
    const std::string toThem = myBoard + "Hand: ?, ?\n" + mySupports + theirBoard + "Hand: Spark\n" + theirSupports;
    const std::string toBoth =
        myBoard + "Hand: Spark, Banner\n" + mySupports + theirBoard + "Hand: Spark\n" + theirSupports;
    // A spectator gets what the player he watches gets, while a dual spectator sees both hands.
    struct {
        const char* Name;
        PlayerServiceClient::Seat Seat;
        std::string Expected;
    } recipients[] = {
        {"owner", {.PlayerUid = 1}, toMe},
        {"opponent", {.PlayerUid = 2}, toThem},
        {"spectator", {.PlayerUid = 2, .IsObserver = true}, toThem},
        {"dual spectator", {.PlayerUid = 2, .IsObserver = true, .IsDualObserver = true}, toBoth},
    };
    for (const auto& [name, seat, expected] : recipients) {
        auto history = log.GetCompleteHistoryQueue(PlayerServiceClient(seat));
        ASSERT_EQ(history.queue_size(), 1);
        const CcgRpc::FullGameState& state = history.queue(0).full_game_state();
        EXPECT_EQ(Describe(state.player_states(0), *match.Configuration) +
                      Describe(state.player_states(1), *match.Configuration),
                  expected)
            << name;
    }
}

TEST(CardHistory, TellsEverythingThatAClientNeeds) {
    TestMatch match;
    // The last argument is the lane, which the record has to repeat as lane_index 1.
    ServerCard& wolf = match.Put("Wolf", GameZoneName::None, 1);
    ServerCard& shield = match.Put("Shield");
    shield.SetItemTarget(wolf, match.Cards);
    match.Enchant(wolf, {{Add, Attack, 2}});
    // The record keeps the card's own id and tells the new type beside it, in override_card_id.
    wolf.OverrideCardType(match.IdOf("Bear"));

    CcgRpc::HistoryCard record = wolf.HistoryCreate_FullStateCard(match.Cards);
    EXPECT_EQ(record.card_id(), match.IdOf("Wolf"));
    EXPECT_EQ(record.override_card_id(), match.IdOf("Bear"));
    EXPECT_EQ(record.current_position().lane_index(), 1);
    EXPECT_EQ(record.current_position().position_index(), 0);
    EXPECT_EQ(record.enchantments_size(), 3) << "its own, the health of the Shield and its keyword";
    // Names and values are two lists that belong together by index, so unequal lengths have to
    // stop the test before the loop.
    ASSERT_EQ(record.affected_attribute_name_size(), record.affected_attribute_value_size());
    for (int i = 0; i < record.affected_attribute_name_size(); ++i) {
        auto name = static_cast<AttributeType>(record.affected_attribute_name(i));
        // The values told are the final ones, with enchantments such as the 2 Attack from above
        // counted in.
        EXPECT_EQ(record.affected_attribute_value(i), wolf.QueryAttribute(name).Value) << ToString(name);
    }
    // Who carries an item is told in the record of the item, not in that of the carrier.
    EXPECT_EQ(shield.HistoryCreate_FullStateCard(match.Cards).item_owner_net_uid(), wolf.NetUid.Id);
}

// The client counts equal texts.
TEST(CardHistory, ATextIsToldAsOftenAsItCounts) {
    const std::tuple<const char*, const char*, int> rows[] = {
        {"Buff", "", 1}, {"SetOnBoardStats", "", 1}, {"StackingBuff", ", 'StackCount': {'ConstantValue': 3}", 3}};
    for (const auto& [action, more, times] : rows) {
        TestMatch match;
        ServerCard& wolf = match.Put("Wolf");
        // The extra fields follow the enchantment in the same object, so they bring their own
        // leading comma.
        match.Run(&wolf, {&wolf}, action, std::string("'Enchantment': {'DisplayText': {'RawKey': 'gift'}}") + more);
        const CcgRpc::HistoryCard record = wolf.HistoryCreate_FullStateCard(match.Cards);
        // Counts the enchantments whose text key is "gift". One stacking action with a StackCount
        // of 3 has to give three of them.
        EXPECT_EQ(std::ranges::count(record.enchantments(), "gift", &CcgRpc::Enchantment::text_loc_key), times)
            << action;
    }
}

// The client shows the halves with what they would take over.
TEST(CardHistory, DoubleCardsBringTheirHalves) {
    TestMatch match;
    // No card is defined under 999, so that reference is passed over: three references give two
    // halves, with the Bear at index 1.
    match.Define({"Twins", "Action", 5, 0, 0}).DoubleCardReferences = {
        {match.IdOf("Wolf")}, {999}, {match.IdOf("Bear")}};
    ServerCard& twins = match.Put("Twins", GameZoneName::Hand);
    // Without an enchantment there is nothing to take over, and the halves are left out.
    EXPECT_EQ(twins.HistoryCreate_FullStateCard(match.Cards).componentcards_size(), 0);
    match.Enchant(twins, {{Add, ManaCost, -1}});
    CcgRpc::HistoryCard record = twins.HistoryCreate_FullStateCard(match.Cards);
    ASSERT_EQ(record.componentcards_size(), 2);
    EXPECT_EQ(record.componentcards(1).card_id(), match.IdOf("Bear"));
    // The cheaper cost of the Twins shows up as an enchantment on the half.
    EXPECT_EQ(record.componentcards(1).enchantments_size(), 1);
}

TEST(CardHistory, VisualEffectsOfACardComeBeforeTheUsualOnes) {
    TestMatch match;
    match.Configuration->CardFxDefaults = {{.AssetHash = 1, .FXAction = CardFxAction::Damage},
                                           {.AssetHash = 2, .FXAction = CardFxAction::Death}};
    match.Define({"Drake", "Creature", 1, 1, 1}).CardFxRelations = {{.AssetHash = 3, .FXAction = CardFxAction::Damage}};
    ServerCard& drake = match.Put("Drake");
    // Damage is in both lists and the card's own 3 wins over the usual 1. Death falls back to the
    // usual 2, and Attack, which is in neither, gives -1.
    EXPECT_EQ(drake.FindOverrideOrDefaultAssetHash(CardFxAction::Damage), 3);
    EXPECT_EQ(drake.FindOverrideOrDefaultAssetHash(CardFxAction::Death), 2);
    EXPECT_EQ(drake.FindOverrideOrDefaultAssetHash(CardFxAction::Attack), -1);
    // Without a card, just the usual effects are searched.
    EXPECT_EQ(ServerCard::FindOverrideOrDefaultAssetHash(nullptr, CardFxAction::Damage), 1);

    match.Configuration->CardFxDefinitionLookups[3] = "Flames";
    // An asset counts as valid by its entry in the lookups. Being among the usual effects, as 1
    // is, does not suffice.
    EXPECT_TRUE(ServerCard::ValidateFxAssetHash(3));
    EXPECT_FALSE(ServerCard::ValidateFxAssetHash(1));
}

TEST(CardHistory, DeckSizesAreToldWhenTheyChange) {
    TestMatch match;
    match.Put("Wolf", GameZoneName::Deck);
    // One logger has to serve all calls, because it remembers the sizes that it told last.
    HistoryPlayerDiffLogger logger;
    auto tell = [&] {
        CcgRpc::HistoryItem item;
        logger.DiffDeckCountsAndAddToHistoryItem(match.State().Players, match.Cards, item);
        std::string text;
        for (const CcgRpc::HistoryPlayer& player : item.affected_players_array())
            text += std::to_string(player.player_uid()) + ":" + std::to_string(player.deck_card_count()) + " ";
        return text;
    };
    // The first call tells both sizes, even that of an empty deck; later calls tell just what
    // changed.
    EXPECT_EQ(tell(), "1:1 2:0 ");
    EXPECT_EQ(tell(), "");
    match.Put("Bear", match.Opponent, GameZoneName::Deck);
    EXPECT_EQ(tell(), "2:1 ");
}

}  // namespace
