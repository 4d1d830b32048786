#include "config/match/AiWeights.h"

DESCRIBE(AiWeight) {
    FIELDS(Description, WeightCardRequirements, WeightPlayerRequirements, WeightLaneRequirements, WeightToApply,
           WeightMultiplier);
}

DESCRIBE(CommonAiWeight) {
    FIELDS(WeightType, Description, TriggerValue, PlayOrder, Weights);
}

DESCRIBE(CommonWeightInfo) {
    FIELDS(WeightType, TriggerValue);
}

DESCRIBE(FullAiWeight) {
    FIELDS(CommonWeights, LocalWeights);
}

DESCRIBE(AiTargetRules) {
    FIELD(AllyRule);
}
