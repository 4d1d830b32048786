#include "rules/quests/ActiveQuestUtilities.h"

#include "rules/NotBuilt.h"

namespace ActiveQuestUtilities {

void ExecuteCardQuestEvent(QuestGoalType goalType, const TriggerGameState& gameState, ServerCard* actingCard,
                           ServerCard* targetCard, int32_t increment) {
    NotBuilt("ActiveQuestUtilities.ExecuteCardQuestEvent");
}

void ExecuteDeckQuestEvent(QuestGoalType goalType, std::vector<ActiveQuest>& activeQuests,
                           ServerCardCatalog& cardCatalog, PlayerSpan players, PlayerUniqueId playerId,
                           ServerCard* playerAvatar, MatchMode matchMode, MatchType matchType, int32_t scenarioId,
                           int32_t increment) {
    NotBuilt("ActiveQuestUtilities.ExecuteDeckQuestEvent");
}

}  // namespace ActiveQuestUtilities
