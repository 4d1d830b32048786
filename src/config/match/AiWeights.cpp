#include "config/match/AiWeights.h"

DESCRIBE(AiWeight) {
    FIELD(Description);
    FIELD(WeightCardRequirements);
    FIELD(WeightPlayerRequirements);
    FIELD(WeightLaneRequirements);
    FIELD(WeightToApply);
    FIELD(WeightMultiplier);
}

DESCRIBE(CommonAiWeight) {
    FIELD(WeightType);
    FIELD(Description);
    FIELD(TriggerValue);
    FIELD(PlayOrder);
    FIELD(Weights);
}

DESCRIBE(CommonWeightInfo) {
    FIELD(WeightType);
    FIELD(TriggerValue);
}

DESCRIBE(FullAiWeight) {
    FIELD(CommonWeights);
    FIELD(LocalWeights);
}

DESCRIBE(AiTargetRules) {
    FIELD(AllyRule);
}
