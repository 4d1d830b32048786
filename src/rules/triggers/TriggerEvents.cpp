/*
 * Each function hands its own qualified name to NotBuilt and does nothing else. None reads or
 * changes its arguments, so game state, contexts and candidate lists stay as the caller passed
 * them. Those with a result return what NotBuilt<bool> yields, whatever the event or trigger type.
 */
#include "rules/triggers/ServerEffectUtilities.h"

#include "rules/NotBuilt.h"

namespace ServerEffectUtilities {

void TriggerEffectEvent(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    NotBuilt("ServerEffectUtilities.TriggerEffectEvent");
}

bool TriggerDirectEffectEvent(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    return NotBuilt<bool>("ServerEffectUtilities.TriggerDirectEffectEvent");
}

bool TriggerDirectEffectEventFromCard(const TriggerGameState& gameState, const TriggerEvent& triggerEvent,
                                      ServerCard* cardWithTriggers) {
    return NotBuilt<bool>("ServerEffectUtilities.TriggerDirectEffectEventFromCard");
}

void TriggerWhenCardEntersBoard(const TriggerGameState& gameState, ServerCard& movedCard) {
    NotBuilt("ServerEffectUtilities.TriggerWhenCardEntersBoard");
}

// The candidates come by reference and belong to the caller; nothing is added to them here.
void EvaluateLaneTriggers(CardLaneType laneType, int32_t laneIndex, const CardConditionalArguments& cardArguments,
                          const TriggerEvent& triggerEvent, std::vector<EffectCandidate>& candidates) {
    NotBuilt("ServerEffectUtilities.EvaluateLaneTriggers");
}

// The span doesn't own its candidates, so the list behind it must stay alive and unchanged in size
// during the call.
bool TriggerEffectsListInternal(const TriggerGameState& gameState, const TriggerEvent& triggerEvent,
                                std::span<const EffectCandidate> candidates, ServerCard* actingCard) {
    return NotBuilt<bool>("ServerEffectUtilities.TriggerEffectsListInternal");
}

bool TestTriggerEffectConditions(const TriggerGameState& gameState, const TriggerContext& context) {
    return NotBuilt<bool>("ServerEffectUtilities.TestTriggerEffectConditions");
}

bool TestBeforeTargetingEffectConditions(const TriggerGameState& gameState, const TriggerContext& context) {
    return NotBuilt<bool>("ServerEffectUtilities.TestBeforeTargetingEffectConditions");
}

void StartTriggerEventLog(HistoryLog* log, TriggerContext& context) {
    NotBuilt("ServerEffectUtilities.StartTriggerEventLog");
}

// The context can be changed through its reference, but its EndLogged flag stays as it was.
void EndTriggerEventLog(const TriggerGameState& gameState, TriggerContext& context) {
    NotBuilt("ServerEffectUtilities.EndTriggerEventLog");
}

bool IsPlayerDecisionRequired(const TriggerContext& context, const std::vector<CustomDisplayCard>* customCards) {
    return NotBuilt<bool>("ServerEffectUtilities.IsPlayerDecisionRequired");
}

bool HasBoardRequirement(EffectTriggerType triggerType) {
    return NotBuilt<bool>("ServerEffectUtilities.HasBoardRequirement");
}

bool IsDirectTrigger(EffectTriggerType triggerType) {
    return NotBuilt<bool>("ServerEffectUtilities.IsDirectTrigger");
}

}  // namespace ServerEffectUtilities
