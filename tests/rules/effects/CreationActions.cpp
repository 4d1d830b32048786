/*
 * Runs the CreateToken and CreateCardFromTemplate actions on small matches and compares what the
 * players then hold with expected text. A case builds its own TestMatch, puts down the cards it
 * needs, runs the action with fields written as JSON in single quotes, or calls StaticExecute
 * directly, and reads back board, hand or history. In the text of a board the left lane stands
 * before the bar and the right lane after it, with a dash for an empty one.
 */
#include "rules/effects/players/CreationActions.h"

#include <gtest/gtest.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EnchantmentAttributeModificationType;

namespace {

// Has no closing comma, so that callers append further fields themselves. The id is asked of the
// match, which therefore has to exist first.
std::string Making(const TestMatch& match, const char* card) {
    return "'CardReference': {'CardIdReference': " + std::to_string(match.IdOf(card)) + "}";
}

TEST(CreateToken, MakesAsManyAsThereIsRoomFor) {
    const struct {
        const char* Fields;
        // Rats that lie in my left lane already.
        int32_t Taken;
        // A lane takes four creatures. Three Rats leave room for one of my two Wolves, and one Rat
        // with FillLane for three, whatever NumTokens says.
        const char* Mine;
        // The other player comes second and starts with an empty lane. FillLane counts the room
        // anew and makes four, but without it the number that was cut to one for me stays one
        // here.
        const char* Theirs;
        // MergeTokenMessages gathers the tokens of one player in a single item, where there would
        // otherwise be an item for each token.
        const char* History;
    } rows[] = {
        {"'NumTokens': {'ConstantValue': 2}", 0, "Wolf 3/2, Wolf 3/2 | -", "- | -",
         "CREATE_TOKEN:Wolf CREATE_TOKEN:Wolf"},
        {"'NumTokens': {'ConstantValue': 2}, 'MergeTokenMessages': true", 0, "Wolf 3/2, Wolf 3/2 | -", "- | -",
         "CREATE_TOKEN:Wolf,Wolf"},
        {"'NumTokens': {'ConstantValue': 2}", 3, "Rat 1/1, Rat 1/1, Rat 1/1, Wolf 3/2 | -", "Wolf 3/2 | -",
         "CREATE_TOKEN:Wolf CREATE_TOKEN:Wolf"},
        {"'NumTokens': {'ConstantValue': 1}, 'FillLane': true, 'MergeTokenMessages': true", 1,
         "Rat 1/1, Wolf 3/2, Wolf 3/2, Wolf 3/2 | -", "Wolf 3/2, Wolf 3/2, Wolf 3/2, Wolf 3/2 | -",
         "CREATE_TOKEN:Wolf,Wolf,Wolf CREATE_TOKEN:Wolf,Wolf,Wolf,Wolf"},
        {"", 0, "- | -", "- | -", ""},
        {"'NumTokens': {'ConstantValue': 1}, 'InsertPosition': {'Lane': 'Right', 'UseOtherLaneIfFull': true}", 0,
         "- | Wolf 3/2", "- | -", "CREATE_TOKEN:Wolf"},
        {"'NumTokens': {'ConstantValue': 1}, 'TokenBuff': {'AttributeModifications': [{'AttributeName': 'Attack', "
         "'Value': 2}]}",
         0, "Wolf 5/2 | -", "- | -", "CREATE_TOKEN:Wolf"},
    };
    for (const auto& [fields, taken, mine, theirs, history] : rows) {
        TestMatch match;
        for (int32_t i = 0; i < taken; i++)
            match.Put("Rat");
        match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "CreateToken",
                            Making(match, "Wolf") + (fields[0] ? ", " : "") + fields);
        EXPECT_EQ(match.Board(), mine) << fields;
        EXPECT_EQ(match.Board(match.Opponent), theirs) << fields;
        EXPECT_EQ(match.History(), history) << fields;
    }
}

// Four Wolves are made, two for each player, and the quest moves by 2, so the tokens of just one
// side count.
TEST(CreateToken, CountsForQuestsThatAskForSummonedCreatures) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::SummonCount);
    match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "CreateToken",
                        Making(match, "Wolf") + ", 'NumTokens': {'ConstantValue': 2}");
    EXPECT_EQ(match.Quests.back().GetValueAddedDuringMatch(), 2);
}

TEST(CreateToken, FillsNoLaneWithoutEnd) {
    TestMatch match;
    // Each new Wolf makes room for the next one.
    TestMatch::When(*match.Configuration->FindCardByName("Wolf"), EffectTriggerType::WhenCardEntersBoard, [&] {
        // Empties the lane again at once. An action that looked for room after each Wolf would go
        // on forever; it has to stop at the four that an empty lane holds.
        for (ServerCard* card : match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::CreatureBoard))
            match.Move(*card, GameZoneType::Hand);
    });
    match.RunForPlayers(nullptr, {&match.Me}, "CreateToken", Making(match, "Wolf") + ", 'FillLane': true");
    EXPECT_EQ(match.Names(GameZoneName::Hand), "Wolf, Wolf, Wolf, Wolf");
}

TEST(CreateToken, MakesTheUsualNumberWhereALaneIsNeverFull) {
    TestMatch match;
    match.RunForPlayers(nullptr, {&match.Me}, "CreateToken",
                        Making(match, "Sword") + ", 'FillLane': true, 'NumTokens': {'ConstantValue': 2}");
    // The zone of items gives FillLane nothing to fill up to, so NumTokens decides and two Swords
    // appear.
    EXPECT_EQ(match.Names(GameZoneName::ItemBoard), "Sword, Sword");
}

TEST(CreateToken, AFullHandOverflows) {
    TestMatch match;
    match.Me.SetAttribute(AttributeType::HandSize, 1);
    match.RunForPlayers(&match.Put("Bear"), {&match.Me}, "CreateToken",
                        Making(match, "Wolf") +
                            ", 'CreateInZoneType': 'Hand', 'NumTokens': {'ConstantValue': 2}, 'RevealToken': true, "
                            "'RareAttributes': [{'Key': 'Crowned', 'Value': 3}]");
    EXPECT_EQ(match.Names(GameZoneName::Hand), "Wolf");
    EXPECT_EQ(match.Names(GameZoneName::Cemetery), "Wolf");
    // Both Wolves are recorded as made before the message, the discard and the move of the one
    // that found no room.
    EXPECT_EQ(match.History(),
              "CREATE_TOKEN:Wolf CREATE_TOKEN:Wolf DISPLAY_MESSAGE ADD_TO_DISCARD:Wolf MOVE_CARDS:Wolf");
    const ServerCard& kept = *match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::Hand).front();
    EXPECT_TRUE(kept.IsRevealed);
    EXPECT_EQ(kept.QueryAttribute(RareAttributeType::Crowned).Value, 3);
}

TEST(CreateToken, CopiesACardAsItIs) {
    TestMatch match;
    ServerCard& wolf = match.Put("Wolf");
    wolf.Premium = true;
    match.Run(&wolf, {&wolf}, "BuffAttributeToValue",
              "'AttributeName': 'Attack', 'ModificationType': 'ModifySet', 'Value': {'ConstantValue': 7}, "
              "'Permanent': true");
    // The permanent change outlasts the new shape as a difference: setting the Wolf's attack of 3
    // to 7 counts as 4 more, and the Bear's 4 becomes 8.
    wolf.OverrideCardType(match.IdOf("Bear"));
    EXPECT_EQ(match.Board(), "Bear 8/5 | -");
    // No id is given here. The reference goes by role and finds the acting card, whose present
    // state is copied.
    match.RunForPlayers(&wolf, {&match.Opponent}, "CreateToken",
                        "'CardReference': {'ReferenceStyle': 'ByRoleType'}, 'NumTokens': {'ConstantValue': 1}");
    EXPECT_EQ(match.Board(match.Opponent), "Bear 8/5 | -");
    const ServerCard& copy = *match.Cards.GatherCardsInZone(match.Opponent.NetId, GameZoneName::CreatureBoard).front();
    EXPECT_EQ(copy.CardId, match.IdOf("Wolf"));
    EXPECT_TRUE(copy.Premium);
    // The copy needs an enchantment of its own, or a later change to one card would reach the
    // other.
    EXPECT_NE(copy.PermanentEnchantments.front(), wolf.PermanentEnchantments.front());
}

// No CardReference is given, so the Rat of FailureCard is made. Power 3 replaces both its attack
// and its health, with one Rat for each player; Power 0 leaves it at 1/1 and puts two on my side.
TEST(CreateToken, FailureCardsStandIn) {
    const struct {
        int32_t Power;
        const char* Mine;
        const char* Theirs;
    } rows[] = {{3, "Rat 3/3 | -", "Rat 3/3 | -"}, {0, "Rat 1/1, Rat 1/1 | -", "- | -"}};
    for (const auto& [power, mine, theirs] : rows) {
        TestMatch match;
        match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "CreateToken",
                            "'NumTokens': {'ConstantValue': 2}, 'FailureCard': {'BaseCard': {'Id': " +
                                std::to_string(match.IdOf("Rat")) +
                                "}, 'Power': {'ConstantValue': " + std::to_string(power) + "}}");
        EXPECT_EQ(match.Board(), mine);
        EXPECT_EQ(match.Board(match.Opponent), theirs);
    }
}

TEST(CreateCardFromTemplate, GivesTheCardItsNumbers) {
    TestMatch match;
    EventListener listener(match, {EffectTriggerType::WhenCardEntersBoard});
    match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "CreateCardFromTemplate",
                        Making(match, "Wolf") +
                            ", 'ManaCost': {'ConstantValue': 4}, 'Attack': {'ConstantValue': 6}, 'Health': "
                            "{'ConstantValue': 5}");
    EXPECT_EQ(match.Board(), "Wolf 6/5 | -");
    EXPECT_EQ(match.Board(match.Opponent), "Wolf 6/5 | -");
    EXPECT_EQ(match.History(), "CREATE_TOKEN:Wolf CREATE_TOKEN:Wolf");
    // The event already carries the new attack of 6 and not the Wolf's own 3, so the numbers have
    // to be in place before the card enters.
    EXPECT_EQ(listener.Heard(), "EntersBoard:Wolf=6 EntersBoard:Wolf=6");
    const ServerCard& wolf = *match.Cards.GatherCardsInZone(match.Me.NetId, GameZoneName::CreatureBoard).front();
    EXPECT_EQ(wolf.QueryAttribute(AttributeType::ManaCost).Value, 4);
}

TEST(CreateCardFromTemplate, MayLoseItsNumbersWithItsShape) {
    for (bool lose : {false, true}) {
        TestMatch match;
        ServerCard* wolf = PlayerActions::CreateCardFromTemplate::StaticExecute(
            match.State(), match.Me.NetId, match.Arguments(nullptr, {}).CardArguments,
            {.TokenCard = match.Configuration->FindCardByName("Wolf").Get(),
             .Attack = 9,
             .Health = 9,
             .ExtraEnchantments = {EnchantmentUtilities::CreateEnchantment({Add, AttributeType::Attack, 1})},
             .RemoveBaseStatsOnChange = lose});
        EXPECT_EQ(match.Board(), "Wolf 10/9 | -");
        wolf->ChangeCard(match.IdOf("Bear"));
        // The extra enchantment survives either way. Kept numbers give 9 + 1 = 10, lost ones the
        // Bear's own 4 + 1 = 5.
        EXPECT_EQ(wolf->QueryAttribute(AttributeType::Attack).Value, lose ? 5 : 10);
    }
}

}  // namespace
