/*
 * Adds events of a match to the value counters of the active quests. Both entry points leave early
 * for a player whose quests are disabled, gather the condition arguments once, and pass a callback
 * to `ForEachQuest`, which picks quests by owner, goal type and scenario. The callback tests what
 * else the goal demands and then raises the quest's counter. The quests are changed in place in
 * the list that the game state points to, so the counts outlive the call. Nothing here compares a
 * counter with a target or finishes a quest.
 */
#include "rules/quests/ActiveQuestUtilities.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/GameManager.h"
#include "config/match/MatchMode.h"
#include "config/match/Scenario.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace ActiveQuestUtilities {

namespace {

// Lessons and puzzles count for no quest. Some make an exception for quests that a player doesn't choose.
bool MayCountIn(const Scenario* scenario, QuestType type) {
    // An id that finds no scenario restricts nothing: a null scenario lets quests of all types
    // count.
    if (!scenario || !scenario->NoQuestProgressAllowed)
        return true;
    // With progress forbidden and the exception switched on, a `Story` quest still counts, while a
    // quest that is neither `Story` nor `Hidden` doesn't. With the exception off, neither of the
    // two counts.
    return scenario->AllowStoryAndHiddenQuestProgress && (type == QuestType::Story || type == QuestType::Hidden);
}

// Calls `count` at once, with a reference into `quests`, so the callback may change a quest but
// must not add or remove any while the loop runs. The owner is compared first, so the content of
// another player's quest isn't read.
template <class Count>
void ForEachQuest(std::vector<ActiveQuest>& quests, QuestGoalType goalType, PlayerUniqueId owner, int32_t scenarioId,
                  Count count) {
    const Ptr<Scenario> scenario = GameManager::Instance().FindScenario(scenarioId);
    for (ActiveQuest& quest : quests) {
        if (quest.Owner == owner && quest.Quest->Goal.Type == goalType &&
            MayCountIn(scenario.Get(), quest.Quest->QuestType))
            count(quest);
    }
}

// Fills in just the goal's card and player requirements and leaves the other parts of the
// condition set empty. The caller decides through `cards` and `players` whose side the
// requirements are seen from.
bool AreRequirementsMet(const QuestGoal& goal, const CardConditionalArguments& cards,
                        const PlayerConditionalArguments& players) {
    // Without a log nobody hears of these tests.
    return ServerEffectUtilities::TestConditions({}, {{}, goal.CardRequirements, goal.PlayerRequirements, {}}, {},
                                                 cards, players, {});
}

// The first entry for the mode decides, and a later entry for the same mode is not looked at. With
// a single entry for mode M that lists type A, a match M/A counts, M/B doesn't, and neither does
// another mode. If the entry lists no types, M counts with any type.
bool IsMatchValid(const QuestGoal& goal, MatchMode matchMode, MatchType matchType) {
    // A goal without match conditions accepts any match.
    if (goal.ValidMatchConditions.empty())
        return true;
    auto condition = std::ranges::find(goal.ValidMatchConditions, matchMode, &ValidMatchConditions::ValidMatchMode);
    return condition != goal.ValidMatchConditions.end() &&
           (condition->ValidMatchTypes.empty() || Lists::Contains(condition->ValidMatchTypes, matchType));
}

// The deck may have more colors than the goal names: a goal of two colors accepts a deck of three
// that includes both. The size test matters when a color is listed twice, as the deck then needs a
// second color as well. One `false` among the premiums fails `WithAllPremiums`. A new deck must be
// modified strictly after the quest was created: for a quest of time 100, a deck of time 100 fails
// and one of 101 passes.
bool IsDeckValid(const QuestGoal& goal, const PlayerState& player, int32_t questCreatedTime) {
    const std::vector<CardSubtype>& colors = player.StartingDeckColors;
    auto isInDeck = [&](CardSubtype color) { return Lists::Contains(colors, color); };
    return !(goal.WithAllPremiums && Lists::Contains(player.StartingDeckPremiums, false)) &&
           colors.size() >= goal.DeckAttributes.size() && std::ranges::all_of(goal.DeckAttributes, isInDeck) &&
           !(goal.WithThreeAttributes && colors.size() < 3) &&
           !(goal.WithNewDeck && questCreatedTime >= player.DeckModifiedTime);
}

}  // namespace

void ExecuteCardQuestEvent(QuestGoalType goalType, const TriggerGameState& gameState, ServerCard* actingCard,
                           ServerCard* targetCard, int32_t increment) {
    if (!gameState.ActiveQuests || gameState.ActiveQuests->empty())
        return;
    PlayerState* player = gameState.FindOwner(actingCard);
    if (!player || player->CheatDisableQuests)
        return;
    const CardConditionalArguments cards{
        .CardCatalog = gameState.CardCatalog, .SelfCard = actingCard, .EventTargetCard = targetCard};
    // Built once before the loop, because the arguments depend on the event and not on the quest.
    auto players = ServerEffectUtilities::MakePlayerArguments(gameState, actingCard, targetCard);
    ForEachQuest(*gameState.ActiveQuests, goalType, player->NetId, gameState.SelectedScenarioHash,
                 [&](ActiveQuest& quest) {
                     if (AreRequirementsMet(quest.Quest->Goal, cards, players))
                         quest.IncrementValue(increment);
                 });
}

// A quest that passes gains exactly 1 per call, so a second call for the same player and match
// would count the match twice.
void ExecuteDeckQuestEvent(QuestGoalType goalType, const TriggerGameState& gameState, PlayerState& player,
                           MatchMode matchMode, MatchType matchType) {
    if (player.CheatDisableQuests)
        return;
    const int32_t scenario = gameState.SelectedScenarioHash;
    // No card acts at the end of a match, so the player's avatar stands in as the card that the
    // goal's card requirements are tested on.
    const CardConditionalArguments cards{.CardCatalog = gameState.CardCatalog,
                                         .SelfCard = gameState.CardCatalog->FindAvatar(player.NetId)};
    const PlayerConditionalArguments players{.CardCatalog = gameState.CardCatalog,
                                             .SelfPlayerState = &player,
                                             .OpponentPlayerState = gameState.FindOtherPlayer(player.NetId)};
    ForEachQuest(*gameState.ActiveQuests, goalType, player.NetId, scenario, [&](ActiveQuest& quest) {
        const QuestGoal& goal = quest.Quest->Goal;
        // An empty list admits any scenario. The plain id is wrapped because the list holds
        // resource references.
        const bool isScenarioValid =
            goal.ValidScenarios.empty() || Lists::Contains(goal.ValidScenarios, UniqueResourceReference{scenario});
        // The requirement test comes last, so it runs just for quests that have passed the plain
        // comparisons.
        if (isScenarioValid && IsDeckValid(goal, player, quest.CreatedTime) &&
            IsMatchValid(goal, matchMode, matchType) && AreRequirementsMet(goal, cards, players))
            quest.IncrementValue(1);
    });
}

}  // namespace ActiveQuestUtilities
