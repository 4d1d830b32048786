#include "rules/quests/ActiveQuestUtilities.h"

#include <gtest/gtest.h>

#include "config/MatchMode.h"
#include "tests/support/rules/TestMatch.h"

namespace {

class Quests : public testing::Test {
protected:
    QuestGoal& Begin(QuestGoalType type) {
        auto quest = Make<Quest>();
        quest->Goal.Type = type;
        Match.Quests.emplace_back();
        Match.Quests.back().Owner = Match.Me.NetId;
        Match.Quests.back().Quest = quest;
        return quest->Goal;
    }
    int32_t Progress() const { return Match.Quests.back().GetValueAddedDuringMatch(); }

    TestMatch Match;
};

TEST_F(Quests, DamageOfOwnCardsCounts) {
    Begin(QuestGoalType::DamageValue);
    ServerCard& wolf = Match.Put("Wolf");
    ServerCard& bear = Match.Put("Bear", Match.Opponent);
    bear.ModifyCurrentHealth(-7, &wolf, Match.State(), false, false, true);
    EXPECT_EQ(Progress(), 5);
    wolf.ModifyCurrentHealth(-1, &bear, Match.State(), false, false, true);
    wolf.ModifyCurrentHealth(-1, nullptr, Match.State(), false, false, true);
    EXPECT_EQ(Progress(), 5);

    Match.Me.CheatDisableQuests = true;
    Match.Hero(Match.Opponent).ModifyCurrentHealth(-1, &wolf, Match.State(), false, false, true);
    EXPECT_EQ(Progress(), 5);
}

TEST_F(Quests, EndOfAMatchCountsForFittingDecks) {
    using enum CardSubtype;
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
        {"this mode alone", false,
         [](QuestGoal& goal) { goal.ValidMatchConditions = {{MatchMode::VersusBattle, {MatchType::Solo}}}; }},
        {"another mode", false, [](QuestGoal& goal) { goal.ValidMatchConditions = {{MatchMode::Campaign, {}}}; }},
    };
    Match.Me.StartingDeckColors = {Strength, Agility, Neutral};
    Match.Me.StartingDeckPremiums = {true, false};
    Match.Me.DeckModifiedTime = 100;
    for (const auto& [name, counts, want] : cases) {
        want(Begin(QuestGoalType::WinGame));
        Match.Quests.back().CreatedTime = 100;
        ActiveQuestUtilities::ExecuteDeckQuestEvent(QuestGoalType::WinGame, Match.Quests, Match.Cards,
                                                    Match.State().Players, Match.Me.NetId, &Match.Hero(Match.Me),
                                                    MatchMode::VersusBattle, MatchType::Multi, 9, 1);
        EXPECT_EQ(Progress(), counts) << name;
    }
}

}  // namespace
