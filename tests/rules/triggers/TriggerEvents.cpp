/*
 * Checks who answers an event, in what order, and whether an effect runs at once or waits in a
 * queue. Tests define creatures whose effects write into Story, put them on the board and raise an
 * event; the text then shows the order of the answers. Effects may raise further events while they
 * run, which is how the tests reach nesting, reentrancy and the limit on depth. Queued effects do
 * not run by themselves here: a test takes them from Match.Queues and runs them. The last test
 * uses real card actions and reads the history instead of Story.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/triggers/ServerEffectUtilities.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using namespace ServerEffectUtilities;
using enum EffectTriggerType;

namespace {

class TriggerEvents : public testing::Test {
protected:
    TestEffect Tell(const std::string& name) {
        return [this, name](const ActionArguments&) { Story += name + " "; };
    }
    Card& DefineCreature(const char* name) { return Match.Define({name, "Creature", 1, 1, 1}); }
    void Raise(EffectTriggerType type) { TriggerEffectEvent(Match.State(), TriggerEvent(type)); }

    TestMatch Match;
    std::string Story;
};

TEST_F(TriggerEvents, LanesAnswerFirstThenTheScenarioThenCardsAsTheyCame) {
    // Defined in one order and put on the board in the other, so the result shows that arrival
    // counts and not definition. The side of the board does not matter either, as Older belongs to
    // the opponent.
    for (const char* name : {"Younger", "Older"})
        AddTriggeredEffect(DefineCreature(name), WhenGameStarts, Tell(name));
    Match.Put("Older", Match.Opponent);
    Match.Put("Younger");

    auto scenario = Make<Scenario>();
    scenario->ResourceId.Id = 5;
    scenario->TriggeredEffects = {MakeTriggeredEffect(WhenGameStarts, Tell("Scenario"))};
    Match.Configuration->Scenarios = {scenario};
    // The list is indexed by lane type, so it needs a place for each type before three of them are
    // filled.
    Match.Configuration->LaneTriggers.resize(static_cast<size_t>(CardLaneType::Count));
    for (CardLaneType type : {CardLaneType::Default, CardLaneType::Stealth, CardLaneType::Zoo}) {
        auto lane = Make<LaneTrigger>();
        lane->Triggers = {{.Trigger = MakeTriggeredEffect(WhenGameStarts, Tell(ToString(type)))}};
        Match.Configuration->LaneTriggers[static_cast<size_t>(type)] = lane;
    }
    // Lane 0 now answers for both Default and Zoo, before Stealth in lane 1, which answers once.
    Match.Cards.SetCreatureCardLaneTypes(0, CardLaneType::Default, CardLaneType::Zoo);

    TriggerGameState state = Match.State();
    // The scenario is found by comparing this value with its ResourceId, so both have to be 5.
    state.SelectedScenarioHash = 5;
    TriggerEffectEvent(state, TriggerEvent(WhenGameStarts));
    EXPECT_EQ(Story, "Default Zoo Stealth Scenario Older Younger ");
}

// The first event brings a Called that is not asked. The second asks Caller and that Called, while
// another one arrives and is passed over again: two of them are on the board, but the name appears
// once.
TEST_F(TriggerEvents, CardsThatArriveMeanwhileAreNotAsked) {
    AddTriggeredEffect(DefineCreature("Caller"), WhenGameStarts, [&](const ActionArguments&) {
        Story += "Caller ";
        Match.Put("Called");
    });
    AddTriggeredEffect(DefineCreature("Called"), WhenGameStarts, Tell("Called"));
    Match.Put("Caller");
    Raise(WhenGameStarts);
    EXPECT_EQ(Story, "Caller ");
    Raise(WhenGameStarts);
    EXPECT_EQ(Story, "Caller Caller Called ");
}

// The rat stands before Teacher, so its turn is over when it becomes a Pupil. The wolf comes later
// and answers as the Pupil that it has become, while the former Pupil is a Rat by then and says
// nothing.
TEST_F(TriggerEvents, CardsAreAskedAsTheyAreWhenItIsTheirTurn) {
    AddTriggeredEffect(DefineCreature("Pupil"), WhenGameStarts, Tell("Pupil"));
    ServerCard* others[] = {&Match.Put("Rat"), nullptr, nullptr};
    // The array is captured by reference, because its last two places are filled after this effect
    // has been defined.
    AddTriggeredEffect(DefineCreature("Teacher"), WhenGameStarts, [&](const ActionArguments&) {
        Story += "Teacher ";
        for (ServerCard* other : others)
            other->ChangeCard(Match.IdOf(other == others[2] ? "Rat" : "Pupil"));
    });
    Match.Put("Teacher");
    others[1] = &Match.Put("Wolf");
    others[2] = &Match.Put("Pupil");
    Raise(WhenGameStarts);
    EXPECT_EQ(Story, "Teacher Pupil ");
}

TEST_F(TriggerEvents, EffectsDoNotAnswerThemselvesUnlessTheyMay) {
    bool shouldRaise = true;
    TriggeredEffect& echo =
        AddTriggeredEffect(DefineCreature("Echo"), WhenManaChanges, [&](const ActionArguments& arguments) {
            Story += "x";
            if (shouldRaise)
                TriggerEffectEvent(arguments.TriggerGameState, TriggerEvent(WhenManaChanges));
        });
    Match.Put("Echo");
    Raise(WhenManaChanges);
    EXPECT_EQ(Story, "x");

    // A chain without end is cut off, and does no harm to what follows.
    echo.AllowReentrancy = true;
    for (int attempt = 0; attempt < 3; ++attempt) {
        Story.clear();
        EXPECT_ANY_THROW(Raise(WhenManaChanges));
        // Six nested answers run before the seventh is refused. The same count on each attempt
        // shows that the exception left no depth behind.
        EXPECT_EQ(Story, "xxxxxx");
    }
    // Without the chain a single answer must pass again, even after three that were cut off.
    shouldRaise = false;
    EXPECT_NO_THROW(Raise(WhenManaChanges));
}

// Each answers the event itself, and once what the other one raises: at once, or by way of the queue.
TEST_F(TriggerEvents, EffectsAnswerTheirLikeOnAnotherCardOnce) {
    TriggeredEffect& echo =
        AddTriggeredEffect(DefineCreature("Echo"), WhenManaChanges, [&](const ActionArguments& arguments) {
            Story += "x";
            TriggerEffectEvent(arguments.TriggerGameState, TriggerEvent(WhenManaChanges));
        });
    Match.Put("Echo");
    Match.Put("Echo");
    for (TriggerSortOrder order : {TriggerSortOrder::Instant, TriggerSortOrder::EndOfActiveQueue}) {
        echo.SortOrder = order;
        Story.clear();
        Raise(WhenManaChanges);
        // Running an entry can add more at the end of this same queue, so the loop goes on until
        // it is empty. With Instant it is empty from the start.
        for (std::deque<TriggerContext>& queue = Match.Queues.Active; !queue.empty(); queue.pop_front())
            TestAndExecuteTriggeredEffectFromQueue(Match.State(), TriggerContext(queue.front()), nullptr);
        EXPECT_EQ(Story, "xxxx");
    }
}

TEST_F(TriggerEvents, EffectsWaitInTheirQueues) {
    Card& planner = DefineCreature("Planner");
    auto add = [&](const char* name, TriggerSortOrder order) -> TriggeredEffect& {
        TriggeredEffect& effect = AddTriggeredEffect(planner, WhenGameStarts, Tell(name));
        effect.SortOrder = order;
        return effect;
    };
    using enum TriggerSortOrder;
    // The effects are added in an order that differs from the one in which they run, so that the
    // order of adding cannot pass for the result.
    add("Kill", StealDiscardKill_Discard_HandToDeck);
    add("Area", NonTriggered).AreaEffect = true;
    add("Last", NonTriggered);
    add("Rule", GameRules_MarkForDeath);
    add("Now", Instant);
    add("Soon", EndOfActiveQueue);
    // The flag outweighs the sort order: although marked Instant, this effect goes to the After
    // queue.
    add("After", Instant).AfterRuneBreaks = true;
    Match.Put("Planner", Match.Opponent);
    Match.Put("Planner");

    Raise(WhenGameStarts);
    EXPECT_EQ(Story, "Now Now ");
    // Two Planners answer, so each waiting effect is there twice. The four effects for neither
    // Active nor After make eight entries in Pending.
    EXPECT_EQ(Match.Queues.Active.size(), 2u);
    EXPECT_EQ(Match.Queues.After.size(), 2u);

    Story.clear();
    auto runsFirst = [](const TriggerContext& a, const TriggerContext& b) {
        return TriggerContext::SortComparison(a, b) < 0;
    };
    // The sort may swap equal entries, but those are the same effect of the two Planners and write
    // the same name. Last and Area share a sort order, and the area effect comes second.
    std::ranges::sort(Match.Queues.Pending, runsFirst);
    for (const TriggerContext& context : Match.Queues.Pending)
        TestAndExecuteTriggeredEffectFromQueue(Match.State(), context, nullptr);
    EXPECT_EQ(Story, "Rule Rule Kill Kill Last Last Area Area ");
}

TEST_F(TriggerEvents, DirectEventsAskOneCard) {
    AddTriggeredEffect(DefineCreature("Herald"), Summon, Tell("Herald"));
    AddTriggeredEffect(DefineCreature("Squire"), Summon, Tell("Squire"));
    ServerCard& herald = Match.Put("Herald");
    ServerCard& squire = Match.Put("Squire");
    TriggerEvent event(Summon, &herald, Match.State().Players);
    EXPECT_TRUE(TriggerDirectEffectEvent(Match.State(), event));
    // The event is still about the herald, but the squire is the one asked.
    EXPECT_TRUE(TriggerDirectEffectEventFromCard(Match.State(), event, &squire));
    EXPECT_EQ(Story, "Herald Squire ");
    // The result tells whether an effect answered: an event without a card has nobody to ask, and
    // the Wolf has no effect for Summon.
    EXPECT_FALSE(TriggerDirectEffectEvent(Match.State(), TriggerEvent(Summon)));
    EXPECT_FALSE(TriggerDirectEffectEvent(Match.State(), {Summon, &Match.Put("Wolf"), Match.State().Players}));
}

// With the actions of content: a creature's summon kills another one, whose last gasp hurts that creature.
TEST_F(TriggerEvents, HistoryNestsWhatLeadsToWhat) {
    auto strikes = [](const char* trigger, int damage) {
        // Doubled braces stand for single ones in the JSON, while {0} and {1} take the trigger and
        // the damage.
        return Format(
            R"({{"TriggeredEffects": [{{"TriggerType": "{0}", "EffectGroup": {{"Effects": [{{"CardActions": [{{
            "Selectors": [{{"$type": "CardConditionals.Zone", "ZoneTypeMask": {{"List": ["Board"]}}}},
                          {{"$type": "CardConditionals.Subtype"}}, {{"$type": "CardConditionals.Relationship"}}],
            "Action": {{"$type": "CardActions.Damage", "HealthLoss": {{"ConstantValue": {1}}}}}}}]}}]}}}}]}})",
            trigger, damage);
    };
    Match.Define({"Assassin", "Creature", 3, 2, 5, "", strikes("Summon", 3)});
    Match.Define({"Martyr", "Creature", 2, 1, 2, "", strikes("LastGaspTrigger", 1)});
    Match.Put("Martyr", Match.Opponent);
    ServerCard& assassin = Match.Put("Assassin", GameZoneName::Hand);
    Match.Move(assassin, GameZoneType::Board);
    // Reading the history also empties it, so what the setup wrote does not show up in the
    // comparisons below.
    Match.History();

    const TriggerGameState state = Match.State();
    // Three damage against two health is deadly, but the Martyr stays in play for now. Its death
    // is logged inside the trigger, and the discard is a step of its own.
    TriggerDirectEffectEvent(state, {Summon, &assassin, state.Players});
    EXPECT_EQ(Match.History(), "TRIGGER( DAMAGE:Martyr LOG_CARD_DEATH:Martyr )");
    CardList dying = Match.Cards.GatherInPlayCardList();
    // Keeps just the cards that are due to be discarded, which here is the Martyr.
    std::erase_if(dying, [&](const ServerCard* card) { return !card->ShouldBeDiscarded(Match.Cards); });
    DiscardUtilities::DiscardCards(state, dying);
    // The last gasp comes after the move and opens a trigger of its own. Its 1 damage takes the
    // Assassin from 5 health to 4.
    EXPECT_EQ(Match.History(), "ADD_TO_DISCARD:Martyr MOVE_CARDS:Martyr DEATHRATTLE TRIGGER( DAMAGE:Assassin )");
    EXPECT_EQ(Match.Board(), "Assassin 2/4 | -");
    EXPECT_EQ(Match.Board(Match.Opponent), "- | -");
}

}  // namespace
