#pragma once

#include "config/effects/TriggeredEffect.h"
#include "config/match/CardLaneType.h"
#include "match/protocol/Messages.h"
#include "rules/triggers/TriggerGameState.h"
#include "rules/triggers/TriggerQueues.h"

// Raises events, finds the effects that answer them, and runs effects.
namespace ServerEffectUtilities {

// The players as an effect of `selfCard` sees them. Each may be none.
PlayerConditionalArguments MakePlayerArguments(const TriggerGameState& gameState, const ServerCard* selfCard,
                                               const ServerCard* eventTargetCard = nullptr,
                                               PlayerState* inciterPlayer = nullptr);

// ---- Events: ServerEffectUtilitiesEvents.cpp ----

// Offers the event to lanes, the scenario and all cards, in play or not, in this order.
void TriggerEffectEvent(const TriggerGameState& gameState, const TriggerEvent& triggerEvent);
// Offers it to the inciter alone. True when an effect answered, even if it waits in a queue.
bool TriggerDirectEffectEvent(const TriggerGameState& gameState, const TriggerEvent& triggerEvent);
// Runs the effects of `cardWithTriggers` as if they were the inciter's.
bool TriggerDirectEffectEventFromCard(const TriggerGameState& gameState, const TriggerEvent& triggerEvent,
                                      ServerCard* cardWithTriggers);
// Slay and drain count on their owner's turn only, unless the card has the attribute.
bool IsActiveThisTurn(const TriggerGameState& gameState, const ServerCard& card, AttributeType onBothTurns);
// For a creature that dies. The killer, if it counts as one, answers first, then all others.
void TriggerSlay(const TriggerGameState& gameState, ServerCard* killer, ServerCard& victim);
// The event carries the power that the card came with: a card that was played has run its text by now.
void TriggerWhenCardEntersBoard(const TriggerGameState& gameState, ServerCard& movedCard);

// An effect that may answer an event.
struct EffectCandidate {
    const ::TriggeredEffect* TriggeredEffect;
    // Its place among the effects of its source.
    int32_t EffectIndex = 0;
    // -1 unless a lane brings it.
    int32_t ActingLaneIndex = -1;
    int32_t ActingLaneType = -1;
};
void EvaluateLaneTriggers(CardLaneType laneType, int32_t laneIndex, const CardConditionalArguments& cardArguments,
                          const TriggerEvent& triggerEvent, std::vector<EffectCandidate>& candidates);
// Tests all candidates, queues those that wait, then runs those that don't. True when one answered.
bool TriggerEffectsListInternal(const TriggerGameState& gameState, const TriggerEvent& triggerEvent,
                                std::span<const EffectCandidate> candidates, ServerCard* actingCard);

bool TestTriggerEffectConditions(const TriggerGameState& gameState, const TriggerContext& context);
bool TestBeforeTargetingEffectConditions(const TriggerGameState& gameState, const TriggerContext& context);

// Frame what an effect writes to the history; each does its work once for a context.
void StartTriggerEventLog(HistoryLog* log, TriggerContext& context);
void EndTriggerEventLog(const TriggerGameState& gameState, TriggerContext& context);

bool IsPlayerDecisionRequired(const TriggerContext& context, const std::vector<CustomDisplayCard>* customCards);
// A choice of that type is asked even when no card is offered.
bool IsPlainQuestion(CustomCardUiType type);
// False for the last gasp, which comes when its card has left the board.
bool HasBoardRequirement(EffectTriggerType triggerType);
// A moment of a card's own text, such as its summon or last gasp.
bool IsDirectTrigger(EffectTriggerType triggerType);

// ---- Effects: ServerEffectUtilities.cpp ----

// Who and what an effect list is about.
struct EffectRun {
    EffectTriggerType TriggerType = EffectTriggerType::Invalid;
    ServerCard* ActingCard = nullptr;
    ServerCard* EventInciterCard = nullptr;
    ServerCard* EventTargetCard = nullptr;
    ServerCard* DecisionTargetCard = nullptr;
    ServerCard* PostCustomTargetCard = nullptr;
    PlayerState* EventInciterPlayerState = nullptr;
    TriggerConditionalArguments TriggerArguments;
    // The lane that the player chose, as a `BoardLaneTarget`.
    CcgRpc::BoardLaneTarget BoardLaneTarget = CcgRpc::BoardLaneTarget();

    // Without what a player has chosen.
    static EffectRun Answering(const TriggerContext& context);
};
void TestAndExecuteEffectList(const TriggerGameState& gameState, const std::vector<Ptr<Effect>>& effectList,
                              const EffectRun& run);
void ExecuteEffect(const TriggerGameState& gameState, const Effect& effect, const EffectRun& run);
void ExecuteCardEffectActions(const TriggerGameState& gameState, const std::vector<CardEffectAction>& actionList,
                              const PlayerConditionalArguments& playerArguments,
                              const CardConditionalArguments& cardArguments,
                              const TriggerConditionalArguments& triggerArguments);
void ExecutePlayerEffectActions(const TriggerGameState& gameState, const std::vector<PlayerEffectAction>& actionList,
                                const PlayerConditionalArguments& playerArguments,
                                const CardConditionalArguments& cardArguments,
                                const TriggerConditionalArguments& triggerArguments);

// Tests in this order and stops at the first that fails.
struct ConditionLists {
    const std::vector<Ptr<ITriggerRequirement>>& TriggerRequirements;
    const std::vector<Ptr<ICardRequirement>>& CardRequirements;
    const std::vector<Ptr<IPlayerRequirement>>& PlayerRequirements;
    const std::vector<Ptr<ILaneRequirement>>& LaneRequirements;
};
bool TestConditions(const TriggerGameState& gameState, const ConditionLists& requirements,
                    const TriggerConditionalArguments& triggerArguments, const CardConditionalArguments& cardArguments,
                    const PlayerConditionalArguments& playerArguments, const LaneConditionalArguments& laneArguments);

// The three ways into an effect's text. A second decision answers the choice that the first run offered.
void ExecuteOnPlayCardEffects(const TriggerGameState& gameState, const TriggerContext& context,
                              const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision);
void ExecuteOnActivateCardEffects(const TriggerGameState& gameState, const TriggerContext& context,
                                  const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision);
void TestAndExecuteTriggeredEffectFromQueue(const TriggerGameState& gameState, const TriggerContext& context,
                                            const CcgRpc::Decision* playerDecision);

// The player may look and take nothing.
bool MayDeclineCustomChoice(const TriggeredEffect& effect);
// The effect group that the player chose, -1 for none. With a single group, drops all offers but the chosen one.
int32_t DeterminePlayerCustomUIChoice(const TriggerGameState& gameState, const TriggerContext& context,
                                      const CcgRpc::Decision& playerDecision);
// The card behind the only offer left, or none.
ServerCard* GetCustomEventTarget(const TriggerGameState& gameState);

}  // namespace ServerEffectUtilities
