/*
 * Runs the actions that move, shuffle, stack, copy, reveal and fetch cards on small matches, and
 * compares what the zones hold afterwards. An action is started by name through RunForPlayers,
 * with an acting card or null, the players it is for, and its fields as JSON in single quotes.
 * Zones are compared as lists of names with the top card first, and the history tells what was
 * reported. The actions for chosen cards also read match.Offers, which has to be filled before
 * they run.
 */
#include "rules/effects/players/CardMoveActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/LogLines.h"
#include "tests/support/rules/TestMatch.h"

using enum GameZoneName;

namespace {

TEST(MoveCards, MovesWhatThereIs) {
    // With Wolf on top of Bear and Troll, two cards from the top leave the Troll. Taking from the
    // bottom reverses the order, and asking for 9 moves the 3 there are. The empty hand moves
    // nothing, yet a MOVE_CARDS item without cards is still written.
    const struct {
        const char* Fields;
        const char* InDeck;
        const char* Discarded;
        const char* History;
    } rows[] = {
        {"'FromZoneName': 'Deck', 'ToZoneType': 'Cemetery', 'NumCards': {'ConstantValue': 2}", "Troll", "Wolf, Bear",
         "ADD_TO_DISCARD:Wolf ADD_TO_DISCARD:Bear MOVE_CARDS:Wolf,Bear"},
        {"'FromZoneName': 'Deck', 'ToZoneType': 'Hand', 'NumCards': {'ConstantValue': 9}, 'FromPosition': 'Bottom'", "",
         "", "MOVE_CARDS:Troll,Bear,Wolf"},
        {"'FromZoneName': 'Hand', 'ToZoneType': 'Deck', 'NumCards': {'ConstantValue': 1}", "Wolf, Bear, Troll", "",
         "MOVE_CARDS"},
    };
    for (const auto& [fields, inDeck, discarded, history] : rows) {
        TestMatch match;
        for (const char* name : {"Wolf", "Bear", "Troll"})
            match.Put(name, match.Opponent, Deck);
        // The action is run for the opponent, so its zone names mean the opponent's zones, and
        // those are checked below.
        match.RunForPlayers(nullptr, {&match.Opponent}, "MoveCards", fields);
        EXPECT_EQ(match.Names(match.Opponent, Deck), inDeck) << fields;
        EXPECT_EQ(match.Names(match.Opponent, Cemetery), discarded) << fields;
        EXPECT_EQ(match.History(), history) << fields;
    }
}

TEST(ShuffleCardsInZone, TellsTheNewOrder) {
    TestMatch match;
    // Five different cards have 120 orders, and just one of them would leave the names as they
    // were.
    for (const char* name : {"Wolf", "Bear", "Troll", "Rat", "Viper"})
        match.Put(name, Hand);
    const std::string before = match.Names(Hand);
    match.RunForPlayers(nullptr, {&match.Me}, "ShuffleCardsInZone", "'ZoneName': 'Hand'");
    const std::string after = match.Names(Hand);
    EXPECT_NE(after, before);
    // The same names in another order make a text of the same length, so a card lost or doubled
    // would show here.
    EXPECT_EQ(after.size(), before.size());
    const CcgRpc::HistoryQueue history = match.NewItems();
    ASSERT_EQ(history.queue(0).type(), CcgRpc::ACTION_SHUFFLE_CARDS);
    // No card acts here, so the field holds the net id of the player whose hand was shuffled.
    EXPECT_EQ(history.queue(0).actor_card_net_uid(), match.Me.NetId.Id);
    // The item lists the cards as they lie after the shuffle, beginning with the one now in front.
    EXPECT_EQ(history.queue(0).affected_cards_array(0).card_net_uid(),
              match.Cards.GatherCardsInZone(match.Me.NetId, Hand).front()->NetUid.Id);
}

TEST(StackDeck, HelpsThoseWhoLoseOften) {
    const struct {
        int32_t LossStreak;
        const char* OnTop;
        const char* Missing;
    } rows[] = {
        {0, "Rat, Troll, Wolf", ""},
        {1, "Bear, Wolf", ""},
        {3, "Rat, Rat", "DeckStacking for 0 is missing an expected card: "},
    };
    for (const auto& [lossStreak, onTop, missing] : rows) {
        TestMatch match;
        auto entry = [&](const char* name, int32_t count) {
            return "{'Id': " + std::to_string(match.IdOf(name)) + ", 'Count': " + std::to_string(count) + "}";
        };
        // The streak of 3 lies above both rules for 2 and still gets the Rats, so a rule also
        // serves longer streaks. Of the two rules for 2, the first is taken: the empty one would
        // have stacked nothing.
        const std::string rules = "'StackRules': [{'LossStreak': 1, 'CardIdOrder': [" + entry("Bear", 1) + ", " +
                                  entry("Wolf", 1) + "]}, {'LossStreak': 2, 'CardIdOrder': [" + entry("Rat", 3) +
                                  "]}, {'LossStreak': 2, 'CardIdOrder': []}]";
        // The deck holds two Rats where the second rule wants three, which is what the logged line
        // of the last row is about.
        for (const char* name : {"Rat", "Troll", "Wolf", "Viper", "Troll", "Bear", "Rat", "Troll"})
            match.Put(name, Deck);
        match.Me.ScenarioLossStreak = lossStreak;
        LogLines log;
        match.RunForPlayers(nullptr, {&match.Me}, "StackDeck", rules);
        EXPECT_TRUE(match.Names(Deck).starts_with(onTop)) << match.Names(Deck);
        // Stacking rearranges the eight cards and creates none, even when one that was asked for
        // is missing.
        EXPECT_EQ(match.Cards.FindCardCount(Deck, match.Me.NetId), 8);
        EXPECT_EQ(match.Me.AiNoMulligan, lossStreak > 0);
        EXPECT_EQ(log.Take(), *missing ? missing + std::to_string(match.IdOf("Rat")) + "\n" : "");
        // Stacking the deck leaves no item in the history.
        EXPECT_EQ(match.History(), "");
    }
}

TEST(CopyZoneToOtherPlayer, CopiesWhatFits) {
    TestMatch match;
    // In the right lane, while the Bear goes to the left one. The copies keep to these lanes.
    ServerCard& wolf = match.Put("Wolf", CreatureBoard, 1);
    match.Put("Bear");
    // Four Rats fill the opponent's left lane, so there is no place for a copy of the Bear.
    for (int i = 0; i < 4; i++)
        match.Put("Rat", match.Opponent);
    auto strength = Make<Enchantment>();
    strength->AttributeModifications = {{EnchantmentAttributeModificationType::Add, AttributeType::Attack, 2}};
    wolf.PermanentEnchantments.push_back(OneStack(strength, wolf));
    // The enchantment was pushed in by hand, so the values have to be brought up to date: the
    // Wolf's attack goes from 3 to 5, and its copy shows 5/2 as well.
    wolf.RecalculateEnchantments();
    match.RunForPlayers(&wolf, {&match.Me}, "CopyZoneToOtherPlayer");
    EXPECT_EQ(match.Board(), "Bear 4/5 | Wolf 5/2");
    EXPECT_EQ(match.Board(match.Opponent), "Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1 | Wolf 5/2");
    EXPECT_EQ(match.History(), "CREATE_TOKEN:Wolf MOVE_CARDS:Wolf");
}

TEST(RevealCards, ShowsTheFirstThatContentAsksFor) {
    // With a selector the count applies to the cards that pass: Spark is skipped, and Wolf and
    // Bear are shown. A deck with fewer cards shows what it has, and without NumCards there is not
    // even an empty item.
    const std::pair<const char*, const char*> rows[] = {
        {"'NumCards': {'ConstantValue': 2}", "REVEAL_CARD:Spark,Wolf"},
        {"'NumCards': {'ConstantValue': 2}, 'CardRevealSelectors': [{'$type': 'CardConditionals.Subtype'}]",
         "REVEAL_CARD:Wolf,Bear"},
        {"'NumCards': {'ConstantValue': 2}, 'DeckSelection': 'Opponent'", "REVEAL_CARD:Rat"},
        {"", ""},
    };
    for (const auto& [fields, history] : rows) {
        TestMatch match;
        for (const char* name : {"Spark", "Wolf", "Bear", "Troll"})
            match.Put(name, Deck);
        match.Put("Rat", match.Opponent, Deck);
        match.RunForPlayers(nullptr, {&match.Me}, "RevealCards", fields);
        EXPECT_EQ(match.History(), history) << fields;
        // Revealed cards stay in the deck, in their old order.
        EXPECT_EQ(match.Names(Deck), "Spark, Wolf, Bear, Troll");
    }
}

// What remains of a choice in which the player took this card.
void Choose(TestMatch& match, const ServerCard& card) {
    // The offer carries the card twice: as a picture taken at this moment, and as the id that
    // leads back to the card itself.
    match.Offers = {
        {.HistoryCard = std::make_shared<CcgRpc::HistoryCard>(card.HistoryCreate_FullStateCard(match.Cards)),
         .CardInstanceId = card.InstanceId}};
}

TEST(ChosenCards, GoWithTheirNamesakes) {
    // Without a selector, the chosen Wolf goes to the hand alone. ExtraCardSelector adds all the
    // cards that pass, here the whole discard pile, and SameNameAsCustom narrows these to the
    // other Wolf. The buff makes 3 + 2 = 5 attack, and a summon without InsertPosition goes to the
    // left lane.
    const struct {
        const char* Action;
        const char* Fields;
        // My hand and discard pile.
        const char* InHand;
        const char* Discarded;
        const char* OnBoard;
    } rows[] = {
        {"CustomReturnToHand", "", "Wolf", "Bear, Wolf", "- | -"},
        {"CustomReturnToHand",
         "'ExtraCardSelector': [{'$type': 'CardConditionals.Zone', 'ZoneTypeMask': {'List': ['Cemetery']}}]",
         "Wolf, Bear, Wolf", "", "- | -"},
        {"CustomReturnToHand",
         "'SameNameAsCustom': true, "
         "'ExtraCardSelector': [{'$type': 'CardConditionals.Zone', 'ZoneTypeMask': {'List': ['Cemetery']}}]",
         "Wolf, Wolf", "Bear", "- | -"},
        {"CustomSummonToBoard", "'InsertPosition': {'Lane': 'Right'}", "", "Bear, Wolf", "- | Wolf 3/2"},
        {"CustomSummonToBoard",
         "'UseSummonBuff': true, 'SummonBuff': {'AttributeModifications': [{'AttributeName': 'Attack', 'Value': 2}]}",
         "", "Bear, Wolf", "Wolf 5/2 | -"},
        {"CustomBanishAll", "", "", "Bear", "- | -"},
    };
    for (const auto& [action, fields, inHand, discarded, onBoard] : rows) {
        SCOPED_TRACE(std::string(action) + " " + fields);
        TestMatch match;
        ServerCard& chosen = match.Put("Wolf", Cemetery);
        match.Put("Bear", Cemetery);
        match.Put("Wolf", Cemetery);
        match.Put("Wolf", Deck);
        Choose(match, chosen);
        match.RunForPlayers(&match.Hero(match.Me), {&match.Me}, action, fields);
        EXPECT_EQ(match.Names(Hand), inHand);
        EXPECT_EQ(match.Names(Cemetery), discarded);
        EXPECT_EQ(match.Board(), onBoard);
        // CustomBanishAll takes the Wolf in the deck as well. The other actions leave it there,
        // even the one that asks for the same name, as its selector is limited to the discard
        // pile.
        EXPECT_EQ(match.Names(Deck), std::string(action) == "CustomBanishAll" ? "" : "Wolf");
    }
}

TEST(ChosenCards, StayOffAFullBoard) {
    TestMatch match;
    // Four Rats fill the left lane, where a summon without InsertPosition would go.
    for (int i = 0; i < 4; i++)
        match.Put("Rat");
    ServerCard& wolf = match.Put("Wolf", Cemetery);
    Choose(match, wolf);
    match.RunForPlayers(
        nullptr, {&match.Me}, "CustomSummonToBoard",
        "'UseSummonBuff': true, 'SummonBuff': {'AttributeModifications': [{'AttributeName': 'Attack', 'Value': 2}]}");
    EXPECT_EQ(match.Names(Cemetery), "Wolf");
    // The buff is not left on a card that could not be summoned: its attack is 3, not 5.
    EXPECT_EQ(wolf.QueryAttribute(AttributeType::Attack).Value, 3);
    // An item is written although no card moved.
    EXPECT_EQ(match.History(), "MOVE_CARDS");
}

TEST(CustomDrawFromDeck, TakesThePlaceThatWasOffered) {
    // The deck has places 0 and 1, so order 1 is the Bear, while 2 and -1 lie past either end and
    // draw nothing.
    for (auto [order, inHand] : {std::pair(1, "Bear"), {2, ""}, {-1, ""}}) {
        TestMatch match;
        match.Put("Wolf", Deck);
        ServerCard& bear = match.Put("Bear", Deck);
        // The place in the deck is all this action needs; the offer names no card.
        match.Offers = {{.CardOrder = order}};
        match.RunForPlayers(&match.Hero(match.Me), {&match.Me}, "CustomDrawFromDeck",
                            "'DrawnCardDefaults': [{'Key': 'EmpowerCounter', 'Value': 4}]");
        EXPECT_EQ(match.Names(Hand), inHand);
        // The defaults go to a card that is drawn, and the Bear left in the deck keeps 0.
        EXPECT_EQ(bear.QueryAttribute(RareAttributeType::EmpowerCounter).Value, *inHand ? 4 : 0);
    }
}

TEST(ChosenCards, NeedAChoice) {
    TestMatch match;
    LogLines log;
    for (const char* action : {"CustomDrawFromDeck", "CustomReturnToHand", "CustomSummonToBoard", "CustomBanishAll"}) {
        // No offers were made before, so each action logs its own name. Taking the log in the loop
        // keeps the four messages apart.
        match.RunForPlayers(&match.Hero(match.Me), {&match.Me}, action);
        EXPECT_EQ(log.Take(), std::string("Improper use of ") + action + "\n");
    }
}

}  // namespace
