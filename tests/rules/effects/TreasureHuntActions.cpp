/*
 * Drives the hunt actions through a TestMatch and compares the history, the triggers heard, the
 * quest progress and the drawn card. PutHunter puts a creature into play whose text carries the
 * hunt, and Find runs that same hunt on it for one found card, so progress on the hunter adds up
 * from call to call. The draw test relies on this: it closes some steps with Find before it asks
 * for a draw that fits what is still open.
 */
#include "rules/effects/cards/TreasureHuntActions.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/Text.h"
#include "tests/support/rules/TestEffects.h"
#include "tests/support/rules/TestMatch.h"

using enum EffectTriggerType;
using Zone = GameZoneName;

namespace {

// Two creatures and one action, each when it sets off the effect.
const std::string Hunt = R"("Type": "Hunt1", "HuntData": [
    {"NumSuccesses": 2, "HuntRequirements": [
        {"$type": "CardRequirements.SubtypeRequirement", "LhsCard": "Inciter",
         "Conditional": {"SubtypeName": "Creature"}}]},
    {"NumSuccesses": 1, "HuntRequirements": [
        {"$type": "CardRequirements.SubtypeRequirement", "LhsCard": "Inciter",
         "Conditional": {"SubtypeName": "Spell"}}]}])";

// A card with that hunt in its text.
ServerCard& PutHunter(TestMatch& match) {
    // The action sits deep inside a draw trigger here, while Find runs it directly, without that
    // trigger.
    static const std::string text = R"({"TriggeredEffects": [{"TriggerType": "WhenCardIsDrawn", "EffectGroup": {
        "Effects": [{"CardActions": [{"Selectors": [{"$type": "CardConditionals.CardRoleType"}],
            "Action": {"$type": "CardActions.CheckTreasureHunt", )" +
                                    Hunt + "}}]}]}}]}";
    match.Define({"Hunter", "Creature", 2, 2, 2, "", text});
    return match.Put("Hunter");
}

// The found card is the source of the action and the hunter its target. The fields of actions are
// written with single quotes in these tests, so the quotes of the hunt are swapped first.
void Find(TestMatch& match, ServerCard& hunter, ServerCard& found) {
    CardActionArguments arguments = match.Arguments(&found, {&hunter});
    TestMatch::Run(arguments, "CheckTreasureHunt", Text::Replace(Hunt, "\"", "'"));
}

TEST(CheckTreasureHunt, EndsWithTheLastFind) {
    TestMatch match;
    EventListener listener(match, {WhenHunterFindsCard, WhenHunterCompletes});
    ServerCard& hunter = PutHunter(match);
    match.BeginQuest(QuestGoalType::TreasureHuntCount);
    ServerCard& wolf = match.Put("Wolf", Zone::Hand);
    ServerCard& spark = match.Put("Spark", Zone::Hand);
    // The steps share one hunter, so their order matters. Two creatures and one spell are open at
    // first: Wolf leaves 1 and 1, Spark 1 and 0, the second Spark finds no open step, and the
    // second Wolf ends the hunt. After that a Wolf changes nothing.
    const struct {
        ServerCard* Found;
        const char* History;
        const char* Events;
        bool IsComplete;
    } steps[] = {
        {&wolf, "TREASURE_HUNT_FIND MECHANICS_ICON_SUCCESS TREASURE_HUNT:Hunter", "WhenHunterFindsCard:Hunter,Wolf=1",
         false},
        {&spark, "TREASURE_HUNT_FIND MECHANICS_ICON_SUCCESS TREASURE_HUNT:Hunter", "WhenHunterFindsCard:Hunter,Spark=1",
         false},
        {&spark, "", "", false},
        {&wolf, "TREASURE_HUNT_COMPLETE MECHANICS_ICON_SUCCESS TREASURE_HUNT:Hunter",
         "WhenHunterFindsCard:Hunter,Wolf=1 WhenHunterCompletes:Hunter,Wolf=1", true},
        {&wolf, "", "", true},
    };
    for (const auto& [found, history, events, isComplete] : steps) {
        Find(match, hunter, *found);
        // History and Heard give what came since they were last asked, which is why the third step
        // can expect empty texts.
        EXPECT_EQ(match.History(), history);
        EXPECT_EQ(listener.Heard(), events);
        EXPECT_EQ(hunter.GetHuntStatus(TreasureHuntType::Hunt1).HuntComplete, isComplete);
        EXPECT_EQ(match.QuestProgress(), isComplete);
    }
}

TEST(CheckTreasureHunt, CountsTheHuntsThatOneMapEnds) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::ThreeHuntsOneMapCount);
    // A map without a tracker stays at 0 and is not counted. From 1 on, an ended hunt adds one, so
    // 3 means two hunts ended; the next one leaves the tracker at 3 and scores the quest.
    for (auto [before, after, counted] : {std::tuple(0, 0, 0), {1, 2, 0}, {2, 3, 0}, {3, 3, 1}}) {
        ServerCard& map = match.Put("Spark", Zone::Hand);
        map.SetRareAttribute(RareAttributeType::CartographerTracker, before);
        ServerCard& hunter = match.Put("Wolf");
        match.Run(&map, {&hunter}, "CheckTreasureHunt", "'HuntData': [{'NumSuccesses': 1}]");
        EXPECT_EQ(match.NewItems().queue(0).actor_card_net_uid(), hunter.NetUid.Id);
        EXPECT_EQ(map.QueryAttribute(RareAttributeType::CartographerTracker).Value, after);
        EXPECT_EQ(match.QuestProgress(), counted);
    }
}

TEST(ProgressRandomTreasureHunt, DrawsWhatAnOpenStepAsksFor) {
    const struct {
        const char* Fields;
        std::vector<const char*> Found;
        const char* InHand;
        // Of the card in hand.
        int32_t Tracker;
    } rows[] = {
        {"", {"Spark"}, "Wolf", 1},
        // To draw it ends the hunt.
        {"", {"Wolf", "Wolf"}, "Spark", 2},
        {"'EligibleForCartographerTitle': false", {"Wolf", "Wolf"}, "Spark", 0},
        // With nothing left to find, it is a common draw.
        {"", {"Spark", "Wolf", "Wolf"}, "Sword", 0},
        {"'DrawFromDeckFailureCase': false", {"Spark", "Wolf", "Wolf"}, "", 0},
    };
    for (const auto& [fields, found, inHand, tracker] : rows) {
        TestMatch match;
        ServerCard& hunter = PutHunter(match);
        // The finds lie in the cemetery, so that hand and deck hold nothing but what the draw is
        // about.
        for (const char* name : found)
            Find(match, hunter, match.Put(name, Zone::Cemetery));
        // The Sword fits neither step, so it comes to hand only by a common draw.
        for (const char* name : {"Sword", "Spark", "Wolf"})
            match.Put(name, Zone::Deck);
        match.Run(&hunter, {&hunter}, "ProgressRandomTreasureHunt", fields);
        EXPECT_EQ(match.Names(Zone::Hand), inHand);
        // With an empty hand this loop checks nothing; the comparison of names covers that row.
        for (const ServerCard* card : match.Cards.GatherCardsInZone(match.Me.NetId, Zone::Hand))
            EXPECT_EQ(card->QueryAttribute(RareAttributeType::CartographerTracker).Value, tracker);
    }
}

TEST(IncrementQuestProgress, CountsForEachTarget) {
    TestMatch match;
    // Kept as a reference, because a requirement is read into the running goal halfway through.
    QuestGoal& goal = match.BeginQuest(QuestGoalType::ContentGoal38);
    const CardList targets = {&match.Put("Wolf"), &match.Put("Bear"), &match.Put("Troll")};
    // Three targets with an amount of 2 make 6.
    match.Run(nullptr, targets, "IncrementQuestProgress",
              "'QuestType': 'ContentGoal38', 'IncrementAmount': {'ConstantValue': 2}");
    EXPECT_EQ(match.QuestProgress(), 6);

    // The goal asks for a hero as its target.
    Json::ReadInto(goal, R"({"CardRequirements": [{"$type": "CardRequirements.SubtypeRequirement",
        "LhsCard": "EventTarget", "Conditional": {"SubtypeName": "Avatar"}}]})");
    // None of the three targets is an Avatar, so the progress stays at 6.
    match.Run(nullptr, targets, "IncrementQuestProgress", "'QuestType': 'ContentGoal38'");
    EXPECT_EQ(match.QuestProgress(), 6);
    // With the selector, the Avatar meets the requirement. The progress still grows once for each
    // of the three targets, by 1 as no amount is given: 6 + 3 = 9.
    match.Run(nullptr, targets, "IncrementQuestProgress",
              "'QuestType': 'ContentGoal38', 'UseQuestTargetSelector': true, 'QuestTargetSelector': [{'$type': "
              "'CardConditionals.Subtype', 'SubtypeName': 'Avatar'}]");
    EXPECT_EQ(match.QuestProgress(), 9);
}

}  // namespace
