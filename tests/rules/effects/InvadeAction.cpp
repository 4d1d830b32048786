/*
 * Runs the Invade action in small matches and compares what it leaves behind: gates in the lanes,
 * the player's invasion counter, quest progress and the events heard. A test defines its gate
 * cards, fills the lanes, passes the action's fields as text and reads the results from the same
 * TestMatch. Rows get a new match each, because counters, lanes and events would otherwise carry
 * over.
 */
#include "rules/effects/players/InvadeAction.h"

#include <gtest/gtest.h>

#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

// The level is keyword text, so an empty string makes a gate without one. The 0 and 5 are the
// power and health that the boards show as 0/5.
Card& DefineGate(TestMatch& match, const char* name, const char* level) {
    return match.Define({name, "Creature", 9, 0, 5, level, R"({"Subtypes": ["UmbrathGate"]})"});
}

TEST(Invade, OpensAGateAndThenComesThroughIt) {
    const struct {
        const char* Fields;
        // How many Rats lie in my lanes.
        int32_t Left, Right;
        const char* Board;
        int32_t Invasions;
        const char* Events;
    } rows[] = {
        {"", 0, 0, "- | Gate 0/5", 1, "Invades:Hero"},
        {"", 0, 4, "Gate 0/5 | Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1", 1, "Invades:Hero"},
        {"'TimesToInvade': {'ConstantValue': 3}, 'IsSummonInvade': true", 0, 0, "- | Gate 0/5", 3,
         "Invades:Hero Invade:Gate=1 Invades:Hero Invade:Gate=1 Invades:Hero"},
        // Nobody comes, but they tried.
        {"'TimesToInvade': {'ConstantValue': 2}", 4, 4,
         "Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1 | Rat 1/1, Rat 1/1, Rat 1/1, Rat 1/1", 2, "Invades:Hero Invades:Hero"},
    };
    for (const auto& [fields, left, right, board, invasions, events] : rows) {
        SCOPED_TRACE(std::string(fields) + " " + board);
        TestMatch match;
        EventListener listener(match, {WhenCardInvades});
        Card& gate = DefineGate(match, "Gate", "");
        // Set on the card definition, since no gate is in play yet. Three invasions give three
        // Invades events but two Invade events, because the one that opens the gate does not
        // trigger it.
        listener.ListenAt(gate, Invade);
        // The comparison yields the lane: with 0 left and 4 right each Rat gets lane 1, which is
        // then full, so the gate opens on the left.
        for (int32_t i = 0; i < left + right; i++)
            match.Put("Rat", Zone::CreatureBoard, i >= left);
        match.BeginQuest(QuestGoalType::InvadeCount);
        match.RunForPlayers(&match.Hero(match.Me), {&match.Me}, "Invade",
                            "'GateReference': {'CardIdReference': " + std::to_string(gate.ResourceId.Id) + "}" +
                                (*fields ? ", " : "") + fields);
        EXPECT_EQ(match.Board(), board);
        EXPECT_EQ(match.Me.QueryAttribute(RareAttributeType::InvadeCounter).Value, invasions);
        EXPECT_EQ(match.QuestProgress(), invasions);
        EXPECT_EQ(listener.Heard(), events);
        // A gate in play must cost 3, a number that DefineGate does not give it.
        for (const ServerCard* card : match.Cards.GatherCardsInZone(match.Me.NetId, Zone::CreatureBoard))
            EXPECT_EQ(card->QueryAttribute(AttributeType::ManaCost).Value, card->GetCardName() == "Gate" ? 3 : 0);
    }
}

TEST(Invade, TakesTheStrongestGate) {
    const struct {
        // In order of creation, each with its lane.
        std::vector<std::pair<const char*, int32_t>> Gates;
        // An index into Gates. In these rows the level decides first, then the right lane goes
        // before the left, then the earlier gate within a lane.
        size_t Taken;
    } rows[] = {
        {{{"Low", 1}, {"High", 0}}, 1},
        {{{"High", 0}, {"High", 1}}, 1},
        {{{"High", 1}, {"Low", 1}, {"High", 1}}, 0},
    };
    for (const auto& [gates, taken] : rows) {
        TestMatch match;
        std::vector<const ServerCard*> invaded;
        for (auto [name, level] : {std::pair("Low", "UmbrathGateLevel 2"), {"High", "UmbrathGateLevel 3"}})
            AddTriggeredEffect(DefineGate(match, name, level), Invade, [&](const ActionArguments& arguments) {
                invaded.push_back(arguments.CardArguments.SelfCard);
            });
        std::vector<const ServerCard*> cards;
        for (auto [name, lane] : gates)
            cards.push_back(&match.Put(name, Zone::CreatureBoard, lane));
        match.RunForPlayers(nullptr, {&match.Me}, "Invade", "'TimesToInvade': {'ConstantValue': 2}");
        // Pointers are compared because two gates may share a name. Both invasions must reach the
        // same gate, and the count below shows that no other was opened.
        EXPECT_EQ(invaded, std::vector<const ServerCard*>(2, cards[taken]));
        EXPECT_EQ(match.Cards.FindCardCount(Zone::CreatureBoard, match.Me.NetId), std::ssize(gates));
    }
}

TEST(Invade, PlayersShareTheInvasions) {
    TestMatch match;
    Card& gate = DefineGate(match, "Gate", "");
    match.RunForPlayers(nullptr, {&match.Me, &match.Opponent}, "Invade",
                        "'GateReference': {'CardIdReference': " + std::to_string(gate.ResourceId.Id) + "}");
    // Without TimesToInvade there is one invasion for each player, so both end with their own gate
    // and a counter of 1.
    for (const PlayerState* player : {&match.Me, &match.Opponent}) {
        EXPECT_EQ(match.Board(*player), "- | Gate 0/5");
        EXPECT_EQ(player->QueryAttribute(RareAttributeType::InvadeCounter).Value, 1);
    }
}

}  // namespace
