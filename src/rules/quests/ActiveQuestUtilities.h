#pragma once

#include "rules/quests/ActiveQuest.h"
#include "rules/triggers/TriggerGameState.h"

// Counts what happens in a match towards the players' quests.
namespace ActiveQuestUtilities {

// For the owner of the acting card; without one, nothing counts. The target may be none.
void ExecuteCardQuestEvent(QuestGoalType goalType, const TriggerGameState& gameState, ServerCard* actingCard,
                           ServerCard* targetCard, int32_t increment);
// At the end of a match.
void ExecuteDeckQuestEvent(QuestGoalType goalType, std::vector<ActiveQuest>& activeQuests,
                           ServerCardCatalog& cardCatalog, PlayerSpan players, PlayerUniqueId playerId,
                           ServerCard* playerAvatar, MatchMode matchMode, MatchType matchType, int32_t scenarioId,
                           int32_t increment);

}  // namespace ActiveQuestUtilities
