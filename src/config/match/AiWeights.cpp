/*
 * Lists the fields of the types that weigh plays and limit targets for a computer opponent, shared
 * weightings included.
 */
#include "config/match/AiWeights.h"

DESCRIBE(AiWeight, Description, WeightCardRequirements, WeightPlayerRequirements, WeightLaneRequirements, WeightToApply,
         WeightMultiplier);
DESCRIBE(CommonAiWeight, WeightType, Description, TriggerValue, PlayOrder, Weights);
DESCRIBE(CommonWeightInfo, WeightType, TriggerValue);
DESCRIBE(FullAiWeight, CommonWeights, LocalWeights);
DESCRIBE(AiTargetRules, AllyRule);
