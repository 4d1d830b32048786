/*
 * Moves cards between zones, lanes and owners through named actions, and checks where they end,
 * what the client is told, and which triggers and quests take note. Table rows each get a fresh
 * match, so that no card is left over for the next row. Places then lists where the cards of one
 * name lie, copies included. The tests of DoubleCards share a setup with a card made of two
 * halves. Reading the history empties it, so a case with two moves reads it after each.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum GameZoneName;

namespace {

// Where cards of that name lie, in the order in which they were made: "Hand, Rival's Deck".
std::string Places(TestMatch& match, std::string_view name) {
    // Asks each card for its own zone instead of going through the zones one by one, so a copy or
    // a card left behind shows up as one more entry, whoever owns it.
    std::vector<std::string> places;
    for (const ServerCard* card : match.Cards.GatherCardList()) {
        if (card->GetCardName() == name)
            places.push_back((card->OwnerNetId == match.Me.NetId ? "" : "Rival's ") +
                             ToString(card->CurrentGameZoneName));
    }
    return Text::Join(places, ", ");
}

TEST(MoveActions, TakeCardsWhereTheySay) {
    // Events stays an empty string in rows that expect no trigger. A Wolf from the Cemetery enters
    // the board and is heard, while one that is already there and changes its lane or owner is
    // logged as moved but not heard. Rows that ask for copies list two places, since the original
    // stays where it was and the copy takes the move.
    const struct {
        const char* Action;
        const char* Fields;
        GameZoneName From;
        const char* Places;
        const char* History;
        const char* Events = "";
    } rows[] = {
        {"MoveToView", "", Deck, "View", "MOVE_CARDS:Wolf"},
        {"ReturnToHand", "", CreatureBoard, "Hand", "MOVE_CARDS:Wolf"},
        {"ReturnToHand", "'DrawCopies': true", CreatureBoard, "CreatureBoard, Hand",
         "CREATE_TOKEN:Wolf MOVE_CARDS:Wolf"},
        {"ReturnToHandNewOwner", "", CreatureBoard, "Rival's Hand", "MOVE_CARDS:Wolf"},
        {"ReturnToBoard", "", Cemetery, "CreatureBoard", "MOVE_CARDS:Wolf", "EntersBoard:Wolf=3"},
        {"ReturnToBoard", "'InsertPosition': {'Lane': 'Right'}", CreatureBoard, "CreatureBoard", "MOVE_CARDS:Wolf"},
        {"ReturnToBoardNewOwner", "'NewOwner': 'Opponent'", CreatureBoard, "Rival's CreatureBoard", "MOVE_CARDS:Wolf"},
        {"ReturnToBoardNewOwner", "'NewOwner': 'Opponent'", Cemetery, "Rival's CreatureBoard", "MOVE_CARDS:Wolf",
         "EntersBoard:Wolf=3"},
        {"ReturnToDeck", "", CreatureBoard, "Deck", "MOVE_CARDS:Wolf"},
        {"ReturnToDeck", "'HideFromClient': true", CreatureBoard, "Deck", ""},
        {"ReturnToDeckNewOwner", "", CreatureBoard, "Rival's Deck", "MOVE_CARDS:Wolf"},
        {"ReturnToDiscardNewOwner", "", Hand, "Rival's Cemetery", "MOVE_CARDS:Wolf"},
        {"ReturnToDiscardNewOwner", "'CreateCopies': true", Hand, "Hand, Rival's Cemetery",
         "CREATE_TOKEN:Wolf MOVE_CARDS:Wolf"},
    };
    for (const auto& [action, fields, from, places, history, events] : rows) {
        TestMatch match;
        EventListener listener(match, {EffectTriggerType::WhenCardEntersBoard});
        match.Run(&match.Hero(match.Me), {&match.Put("Wolf", from)}, action, fields);
        EXPECT_EQ(Places(match, "Wolf"), places) << action << " " << fields;
        EXPECT_EQ(match.History(), history) << action << " " << fields;
        EXPECT_EQ(listener.Heard(), events) << action << " " << fields;
    }
}

TEST(MoveToView, TellsWhereTheCardsLieInTheEnd) {
    TestMatch match;
    // Each card goes on top in turn, so the Wolf lands at 0 and is pushed to 1 by the Bear. The
    // item must hold the places after the last insertion, 1 and 0. Places noted while moving would
    // be 0 and 0.
    match.Run(nullptr, {&match.Put("Wolf", Deck), &match.Put("Bear", Deck)}, "MoveToView",
              "'InsertPosition': {'InsertionType': 'Top'}");
    EXPECT_EQ(match.Names(View), "Bear, Wolf");
    const CcgRpc::HistoryQueue history = match.NewItems();
    EXPECT_EQ(history.queue(0).affected_cards_array(0).current_position().position_index(), 1);
    EXPECT_EQ(history.queue(0).affected_cards_array(1).current_position().position_index(), 0);
}

TEST(ReturnToHand, KeepsToTheHandLimit) {
    // A Wolf that finds the hand full is discarded, which leaves two cards of its name, one in
    // Deathrattle and a later one in the Cemetery. SkipDrawingToFullHand leaves it on the board
    // without a word to the client, unless AllowOverHandLimit is set too, which wins. With
    // DrawCopies the original is spared and the copy meets the limit in its place, hence three
    // entries.
    const struct {
        const char* Fields;
        const char* Places;
        const char* History;
    } rows[] = {
        {"", "Deathrattle, Cemetery", "MOVE_CARDS:Wolf DISPLAY_MESSAGE ADD_TO_DISCARD:Wolf MOVE_CARDS:Wolf"},
        {"'SkipDrawingToFullHand': true", "CreatureBoard", ""},
        {"'AllowOverHandLimit': true, 'SkipDrawingToFullHand': true", "Hand", "MOVE_CARDS:Wolf"},
        {"'DrawCopies': true", "CreatureBoard, Deathrattle, Cemetery",
         "CREATE_TOKEN:Wolf MOVE_CARDS:Wolf DISPLAY_MESSAGE ADD_TO_DISCARD:Wolf MOVE_CARDS:Wolf"},
        {"'DrawCopies': true, 'AllowOverHandLimit': true", "CreatureBoard, Hand", "CREATE_TOKEN:Wolf MOVE_CARDS:Wolf"},
    };
    for (const auto& [fields, places, history] : rows) {
        TestMatch match;
        // The hand holds one card and the Rat takes that place, so the Wolf is over the limit in
        // each row.
        match.Me.SetAttribute(AttributeType::HandSize, 1);
        match.Put("Rat", Hand);
        match.Run(nullptr, {&match.Put("Wolf")}, "ReturnToHand", fields);
        EXPECT_EQ(Places(match, "Wolf"), places) << fields;
        EXPECT_EQ(match.History(), history) << fields;
    }
}

TEST(ReturnToHand, RevealsCopiesWithTheirEnchantments) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    // Adds 2 to an attack of 3. A copy that keeps its enchantments shows 5, one made anew from the
    // definition would show 3.
    match.Run(&wolf, {&wolf}, "BuffAttributeToValue",
              "'AttributeName': 'Attack', 'Value': {'ConstantValue': 2}, 'Permanent': true");
    wolf.Premium = true;
    // Drops the item of the buff. In the last check item 0 is then the new token and item 1 its
    // move.
    match.History();
    match.Run(&match.Put("Bear"), {&wolf}, "ReturnToHandNewOwner",
              "'DrawCopies': true, 'RevealCard': true, 'VisualizeHiddenCards': true");
    // The rival's hand was empty before, so its first card is the copy. The enchanted Wolf itself
    // is not what the checks below look at.
    const ServerCard& copy = *match.Cards.GatherCardsInZone(match.Opponent.NetId, Hand).front();
    EXPECT_EQ(copy.QueryAttribute(AttributeType::Attack).Value, 5);
    EXPECT_TRUE(copy.Premium);
    EXPECT_TRUE(copy.IsRevealed);
    EXPECT_EQ(match.NewItems().queue(1).sanitize_rule(), CcgRpc::SHOW_HIDDEN_INFO_TO_ALL);
}

TEST(MoveActions, ItemsLeaveOrFollowTheirBearers) {
    TestMatch match;
    ServerCard& bear = match.Put("Bear");
    ServerCard& sword = match.Put("Sword");
    // The Sword is worth 2 attack to its bearer: 6/5 with it, 4/5 without. The recalculation
    // follows the attachment, so that the bonus is in force before the Bear changes sides.
    sword.SetItemTarget(bear, match.Cards);
    bear.RecalculateEnchantments();
    match.Run(&bear, {&bear}, "ReturnToBoardNewOwner", "'NewOwner': 'Opponent'");
    EXPECT_EQ(match.Board(match.Opponent), "Bear 6/5 | -");
    EXPECT_EQ(Places(match, "Sword"), "Rival's ItemBoard");
    EXPECT_EQ(match.History(), "MOVE_CARDS:Bear,Sword");

    // Now the Sword leaves alone. The Bear loses the bonus without moving itself, so the client
    // gets a refresh of it, and gets it ahead of the move.
    match.Run(&bear, {&sword}, "ReturnToHand");
    EXPECT_EQ(match.Board(match.Opponent), "Bear 4/5 | -");
    EXPECT_EQ(match.History(), "FULL_CARD_REFRESH:Bear MOVE_CARDS:Sword");
}

TEST(MoveActions, CountForQuests) {
    const struct {
        QuestGoalType Goal;
        const char* Action;
        const char* Fields;
        GameZoneName From;
    } rows[] = {
        {QuestGoalType::UnsummonCount, "ReturnToHand", "", CreatureBoard},
        {QuestGoalType::ResurrectionCount, "ReturnToBoard", "", Cemetery},
        {QuestGoalType::ResurrectionCount, "ReturnToBoardNewOwner", "'NewOwner': 'Opponent'", Cemetery},
        {QuestGoalType::ChangeLaneCount, "ChangeLane", "", CreatureBoard},
    };
    for (const auto& [goal, action, fields, from] : rows) {
        TestMatch match;
        match.BeginQuest(goal);
        match.Run(&match.Hero(match.Me), {&match.Put("Wolf", from)}, action, fields);
        EXPECT_EQ(match.QuestProgress(), 1) << action;
        // The same action on a Wolf from the Deck must add nothing. Progress depends on the zone
        // that a card leaves, not just on the action that ran.
        match.Run(&match.Hero(match.Me), {&match.Put("Wolf", Deck)}, action, fields);
        EXPECT_EQ(match.QuestProgress(), 1) << action;
    }
}

TEST(ChangeLane, GoesWhereThereIsRoom) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear", CreatureBoard, 1);
    // Each goes to the lane that the other comes from, and one item names both.
    match.Run(&wolf, {&wolf, &bear}, "ChangeLane");
    EXPECT_EQ(match.Board(), "Bear 4/5 | Wolf 3/2");
    EXPECT_EQ(match.History(), "MOVE_CARDS:Wolf,Bear");
    // With the Wolf already there, three Rats fill the right lane to its four places. The Bear
    // then stays where it is, and the client still gets an item, though one without cards.
    for (int i = 0; i < 3; i++)
        match.Put("Rat", CreatureBoard, 1);
    match.Run(&bear, {&bear}, "ChangeLane");
    EXPECT_EQ(match.Board(), "Bear 4/5 | Wolf 3/2, Rat 1/1, Rat 1/1, Rat 1/1");
    EXPECT_EQ(match.History(), "MOVE_CARDS");
}

TEST(SwapPositions, PairsTargetsWithPartners) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::ChangeLaneCount);
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear");
    ServerCard& troll = match.Put("Troll");
    ServerCard& sentry = match.Put("Sentry", CreatureBoard, 1);
    // The partners are Bear and Sentry, in the order in which they came.
    bear.SetRareAttribute(RareAttributeType::Crowned, 1);
    sentry.SetRareAttribute(RareAttributeType::Crowned, 1);
    // Targets and partners are matched by their place in the two lists. The Bear meets itself and
    // stays, the Wolf trades places with the Sentry across the lanes, and the Troll has no partner
    // left and stays. Two cards have changed lanes, so the quest counts 2.
    match.Run(&wolf, {&bear, &wolf, &troll}, "SwapPositions",
              "'SwapWithSelector': [{'$type': 'CardConditionals.RareAttributeValue', 'AttributeName': 'Crowned', 'Is': "
              "'GreaterThan'}]");
    EXPECT_EQ(match.Board(), "Sentry 1/4, Bear 4/5, Troll 3/7 | Wolf 3/2");
    EXPECT_EQ(match.History(), "MOVE_CARDS:Wolf,Sentry");
    EXPECT_EQ(match.QuestProgress(), 2);
}

TEST(CreateTokenRelativeToCardOnCreatureBoard, StopsAtAFullLane) {
    for (const char* lane : {"SameLane", "OtherLane"}) {
        TestMatch match;
        ServerCard& sword = match.Put("Sword");
        ServerCard& bear = match.Put("Bear", match.Opponent);
        // The Sword is not on the creature board and is passed over. Each Bear then asks for one
        // Rat: in its own lane there is room for three beside it, in the other for four. The next
        // Bear finds the lane full and ends the whole run, so the Wolf gets no Rat although its
        // lanes have room.
        CardList targets = {&sword, &bear, &bear, &bear, &bear, &bear, &match.Put("Wolf", CreatureBoard, 1)};
        match.Run(&sword, targets, "CreateTokenRelativeToCardOnCreatureBoard",
                  std::string("'Lane': '") + lane +
                      "', 'CardReference': {'CardIdReference': " + std::to_string(match.IdOf("Rat")) + "}");
        bool isSame = lane[0] == 'S';
        EXPECT_EQ(match.Board(), "- | Wolf 3/2");
        EXPECT_EQ(match.Board(match.Opponent),
                  isSame ? "Bear 4/5, Rat 1/1, Rat 1/1, Rat 1/1 | -" : "Bear 4/5 | Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1");
    }
}

// Gives each test a match of its own that knows the Pair, a double card whose halves are the Wolf
// and the Spark. The halves end in different zones when played to the board: the Wolf on the
// CreatureBoard, the Spark on the Board.
class DoubleCards : public testing::Test {
protected:
    DoubleCards() {
        Match.Define({"Pair", "Creature", 2, 0, 0, "", R"({"Subtypes": ["Double"]})"}).DoubleCardReferences = {
            {Match.IdOf("Wolf")}, {Match.IdOf("Spark")}};
    }

    TestMatch Match;
};

TEST_F(DoubleCards, SplitIntoLinkedHalves) {
    ServerCard& pair = Match.Put("Pair", Hand);
    // Being revealed and the lower cost are put on the whole card before the split, and the checks
    // below look for them on the halves.
    pair.IsRevealed = true;
    Match.Enchant(pair, {{EnchantmentAttributeModificationType::Add, AttributeType::ManaCost, -1}});
    // The Rat is no double card. It must be passed over and not show up in the history.
    Match.Run(&pair, {&pair, &Match.Put("Rat")}, "SplitDoubleCard");
    EXPECT_EQ(Match.Names(Hand), "Wolf, Spark");
    EXPECT_EQ(Places(Match, "Pair"), "RemoveFromGame");
    EXPECT_EQ(Match.History(), "SPLIT_DOUBLE_CARD:Wolf,Spark");
    CardList halves = Match.Cards.GatherCardsInZone(Match.Me.NetId, Hand);
    EXPECT_TRUE(halves[0]->IsRevealed);
    EXPECT_EQ(halves[0]->QueryAttribute(AttributeType::ManaCost).Value, 1);
    EXPECT_EQ(halves[1]->QueryAttribute(AttributeType::ManaCost).Value, 0);
    // The link has to be found in both roles, so that either half can be reached from the other.
    for (LinkedCard::LinkRole role : {LinkedCard::LinkRole::Source, LinkedCard::LinkRole::Target})
        EXPECT_TRUE(halves[0]->IsLinkedTo(halves[1], LinkType::SharedDoubleCard, role));
}

TEST_F(DoubleCards, StayWholeWithoutTheirHalves) {
    // Has the subtype but no references to halves, so there is nothing to split it into and it
    // must stay in the hand.
    Match.Define({"Odd", "Creature", 2, 1, 1, "", R"({"Subtypes": ["Double"]})"});
    ServerCard& odd = Match.Put("Odd", Hand);
    Match.Run(&odd, {&odd}, "SplitDoubleCard");
    EXPECT_EQ(Match.Names(Hand), "Odd");
}

TEST_F(DoubleCards, ReturnToTheBoardHalfByHalf) {
    // Four Rats fill the left lane and leave the right one empty. The Wolf is not sent there
    // instead but stays behind, and this does not hold back the Spark, which needs no lane.
    for (int i = 0; i < 4; i++)
        Match.Put("Rat");
    ServerCard& pair = Match.Put("Pair", Cemetery);
    Match.Run(&pair, {&pair}, "ReturnToBoard");
    EXPECT_EQ(Match.Names(Board), "Spark") << "actions have another zone";
    EXPECT_EQ(Match.Names(Cemetery), "Wolf") << "there is no room for the Wolf";
    EXPECT_EQ(Match.History(), "MOVE_CARDS:Spark");
}

TEST_F(DoubleCards, GoFromAFullHandToTheBoardAsAWhole) {
    // The Pair alone fills this hand, so its two halves would be one card too many for it. The
    // limit must not cost either half its way to the board.
    Match.Me.SetAttribute(AttributeType::HandSize, 1);
    ServerCard& pair = Match.Put("Pair", Hand);
    Match.Run(&pair, {&pair}, "ReturnToBoard");
    EXPECT_EQ(Places(Match, "Wolf"), "CreatureBoard");
    EXPECT_EQ(Places(Match, "Spark"), "Board");
    EXPECT_EQ(Match.History(), "MOVE_CARDS:Wolf,Spark");
}

}  // namespace
