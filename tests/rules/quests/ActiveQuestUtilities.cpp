/*
 * Checks what moves a quest forward. Damage reaches the quest by way of ModifyCurrentHealth, while
 * the other tests raise the deck event themselves with a state, a mode and a match type. A quest
 * is begun first, its goal or type is adjusted next, and only then comes the event, which judges
 * the quest as it stands at that moment.
 */
#include "rules/quests/ActiveQuestUtilities.h"

#include <gtest/gtest.h>

#include "config/match/MatchMode.h"
#include "config/match/Scenario.h"
#include "tests/support/rules/TestMatch.h"

namespace {

TEST(Quests, DamageOfOwnCardsCounts) {
    TestMatch match;
    match.BeginQuest(QuestGoalType::DamageValue);
    ServerCard& wolf = match.Put("Wolf");
    ServerCard& bear = match.Put("Bear", match.Opponent);
    // The quest counts health really lost, not the damage dealt: a hit for 7 on a bear with 5
    // health gives 5.
    bear.ModifyCurrentHealth(-7, &wolf, match.State(), {.CombatDamage = true});
    EXPECT_EQ(match.QuestProgress(), 5) << "The bear had no more health.";
    // The wolf has 2 health, so both hits do take a point. They add nothing because the source is
    // an enemy card in one case and no card in the other.
    wolf.ModifyCurrentHealth(-1, &bear, match.State(), {.CombatDamage = true});
    wolf.ModifyCurrentHealth(-1, nullptr, match.State(), {.CombatDamage = true});
    EXPECT_EQ(match.QuestProgress(), 5);

    match.Me.CheatDisableQuests = true;
    // An own card hurts the enemy hero, which would count if the flag above did not hold the
    // progress at 5.
    match.Hero(match.Opponent).ModifyCurrentHealth(-1, &wolf, match.State(), {.CombatDamage = true});
    EXPECT_EQ(match.QuestProgress(), 5);
}

TEST(Quests, EndOfAMatchCountsForFittingDecks) {
    using enum CardSubtype;
    // Want narrows a goal that otherwise accepts any match. Counts is compared with the progress
    // as a number, so true means 1 and false means 0.
    struct {
        const char* Name;
        bool Counts;
        void (*Want)(QuestGoal& goal);
    } cases[] = {
        {"anything", true, [](QuestGoal&) {}},
        {"this scenario", true, [](QuestGoal& goal) { goal.ValidScenarios = {{4}, {9}}; }},
        {"another scenario", false, [](QuestGoal& goal) { goal.ValidScenarios = {{4}}; }},
        {"two of its colours", true, [](QuestGoal& goal) { goal.DeckAttributes = {Agility, Strength}; }},
        {"another colour", false, [](QuestGoal& goal) { goal.DeckAttributes = {Willpower}; }},
        {"three colours", true, [](QuestGoal& goal) { goal.WithThreeAttributes = true; }},
        {"premium cards only", false, [](QuestGoal& goal) { goal.WithAllPremiums = true; }},
        {"a newer deck", false, [](QuestGoal& goal) { goal.WithNewDeck = true; }},
        {"this mode", true, [](QuestGoal& goal) { goal.ValidMatchConditions = {{MatchMode::VersusBattle, {}}}; }},
        {"this mode against the computer", false,
         [](QuestGoal& goal) { goal.ValidMatchConditions = {{MatchMode::VersusBattle, {MatchType::Solo}}}; }},
        {"another mode", false, [](QuestGoal& goal) { goal.ValidMatchConditions = {{MatchMode::Campaign, {}}}; }},
    };
    TestMatch match;
    match.Me.StartingDeckColors = {Strength, Agility, Endurance};
    match.Me.StartingDeckPremiums = {true, false};
    match.Me.DeckModifiedTime = 100;
    TriggerGameState state = match.State();
    // Matches the 9 in the list {4, 9} of the second row, but not the list {4} of the third.
    state.SelectedScenarioHash = 9;
    // Begins a fresh quest per call. A row that expects 0 may follow one that reached 1, so the
    // progress must be that of the newest quest and not a sum.
    auto win = [&](void (*want)(QuestGoal&)) {
        want(match.BeginQuest(QuestGoalType::WinGame));
        // The deck was changed at 100 as well, and an equal time does not make it a new deck. The
        // change to 101 further down does.
        match.Quests.back().CreatedTime = 100;
        ActiveQuestUtilities::ExecuteDeckQuestEvent(QuestGoalType::WinGame, state, match.Me, MatchMode::VersusBattle,
                                                    MatchType::Multi);
        return match.QuestProgress();
    };
    for (const auto& [name, counts, want] : cases)
        EXPECT_EQ(win(want), counts) << name;

    match.Me.StartingDeckPremiums = {true, true};
    match.Me.DeckModifiedTime = 101;
    // Both wishes hold at once now: no card without premium is left, and 101 is later than 100.
    EXPECT_EQ(win([](QuestGoal& goal) { goal.WithAllPremiums = goal.WithNewDeck = true; }), 1);
}

TEST(Quests, LessonsCountForStoryQuestsAtMost) {
    TestMatch match;
    auto lesson = Make<Scenario>();
    // Must equal the SelectedScenarioHash below, which is how the event finds this scenario and
    // its flags.
    lesson->ResourceId.Id = 9;
    match.Configuration->Scenarios = {lesson};
    auto play = [&](QuestType type) {
        match.BeginQuest(QuestGoalType::PlayGame);
        match.Quests.back().Quest->QuestType = type;
        TriggerGameState state = match.State();
        state.SelectedScenarioHash = 9;
        ActiveQuestUtilities::ExecuteDeckQuestEvent(QuestGoalType::PlayGame, state, match.Me, MatchMode::Campaign,
                                                    MatchType::Solo);
        return match.QuestProgress();
    };
    EXPECT_EQ(play(QuestType::Daily), 1);
    // The configuration shares this object, so a flag set here takes effect at the next call of
    // play.
    lesson->NoQuestProgressAllowed = true;
    EXPECT_EQ(play(QuestType::Daily), 0);
    EXPECT_EQ(play(QuestType::Story), 0);
    // Loosens the ban for the story quest and leaves it in force for the daily one. The ban itself
    // stays set.
    lesson->AllowStoryAndHiddenQuestProgress = true;
    EXPECT_EQ(play(QuestType::Daily), 0);
    EXPECT_EQ(play(QuestType::Story), 1);
}

}  // namespace
