#pragma once

#include "rules/quests/ActiveQuest.h"
#include "rules/triggers/TriggerGameState.h"

// Counts what happens in a match towards the players' quests.
namespace ActiveQuestUtilities {

// For the owner of the acting card; without one, nothing counts. The target may be none.
void ExecuteCardQuestEvent(QuestGoalType goalType, const TriggerGameState& gameState, ServerCard* actingCard,
                           ServerCard* targetCard, int32_t increment);
// At the end of a match.
void ExecuteDeckQuestEvent(QuestGoalType goalType, const TriggerGameState& gameState, PlayerState& player,
                           MatchMode matchMode, MatchType matchType);

}  // namespace ActiveQuestUtilities
