/*
 * Gives the functions that run effects bodies without any effect logic: each passes its own
 * qualified name to NotBuilt and leaves its arguments unread. The signatures are the same as in
 * ServerEffectUtilities.cpp, so a program can link one of the two sources but not both. That
 * source also defines EffectRun::Answering and MayDeclineCustomChoice, which have no body here.
 */
#include "rules/triggers/ServerEffectUtilities.h"

#include "rules/NotBuilt.h"

namespace ServerEffectUtilities {

void TestAndExecuteEffectList(const TriggerGameState& gameState, const std::vector<Ptr<Effect>>& effectList,
                              const EffectRun& run) {
    // The name is a plain string that the compiler does not compare with the function, so whoever
    // renames one must change the other by hand.
    NotBuilt("ServerEffectUtilities.TestAndExecuteEffectList");
}

void ExecuteEffect(const TriggerGameState& gameState, const Effect& effect, const EffectRun& run) {
    NotBuilt("ServerEffectUtilities.ExecuteEffect");
}

void ExecuteCardEffectActions(const TriggerGameState& gameState, const std::vector<CardEffectAction>& actionList,
                              const PlayerConditionalArguments& playerArguments,
                              const CardConditionalArguments& cardArguments,
                              const TriggerConditionalArguments& triggerArguments) {
    NotBuilt("ServerEffectUtilities.ExecuteCardEffectActions");
}

void ExecutePlayerEffectActions(const TriggerGameState& gameState, const std::vector<PlayerEffectAction>& actionList,
                                const PlayerConditionalArguments& playerArguments,
                                const CardConditionalArguments& cardArguments,
                                const TriggerConditionalArguments& triggerArguments) {
    NotBuilt("ServerEffectUtilities.ExecutePlayerEffectActions");
}

bool TestConditions(const TriggerGameState& gameState, const ConditionLists& requirements,
                    const TriggerConditionalArguments& triggerArguments, const CardConditionalArguments& cardArguments,
                    const PlayerConditionalArguments& playerArguments, const LaneConditionalArguments& laneArguments) {
    // The template argument has to fit the return type, because the result is handed on as it is.
    // No requirement is read, so the answer says nothing about them.
    return NotBuilt<bool>("ServerEffectUtilities.TestConditions");
}

void ExecuteOnPlayCardEffects(const TriggerGameState& gameState, const TriggerContext& context,
                              const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision) {
    NotBuilt("ServerEffectUtilities.ExecuteOnPlayCardEffects");
}

void ExecuteOnActivateCardEffects(const TriggerGameState& gameState, const TriggerContext& context,
                                  const CcgRpc::Decision* firstDecision, const CcgRpc::Decision* secondDecision) {
    NotBuilt("ServerEffectUtilities.ExecuteOnActivateCardEffects");
}

void TestAndExecuteTriggeredEffectFromQueue(const TriggerGameState& gameState, const TriggerContext& context,
                                            const CcgRpc::Decision* playerDecision) {
    NotBuilt("ServerEffectUtilities.TestAndExecuteTriggeredEffectFromQueue");
}

int32_t DeterminePlayerCustomUIChoice(const TriggerGameState& gameState, const TriggerContext& context,
                                      const CcgRpc::Decision& playerDecision) {
    // The body in ServerEffectUtilities.cpp may also shorten gameState.CustomUiCards to the chosen
    // card; this one leaves that list alone.
    return NotBuilt<int32_t>("ServerEffectUtilities.DeterminePlayerCustomUIChoice");
}

ServerCard* GetCustomEventTarget(const TriggerGameState& gameState) {
    return NotBuilt<ServerCard*>("ServerEffectUtilities.GetCustomEventTarget");
}

}  // namespace ServerEffectUtilities
