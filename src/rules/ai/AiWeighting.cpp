#include "rules/ai/AiWeighting.h"

#include "rules/NotBuilt.h"

namespace AiWeighting {

int32_t CalculateWeight(const AiWeight& weight, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, int32_t triggerValue,
                        RandomIntegerGenerator& generator) {
    return NotBuilt<int32_t>("AiWeighting.CalculateWeight");
}

int32_t CalculateWeight(const std::vector<AiWeight>& weights, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, int32_t triggerValue,
                        RandomIntegerGenerator& generator) {
    return NotBuilt<int32_t>("AiWeighting.CalculateWeight");
}

int32_t CalculateWeight(const FullAiWeight& fullWeight, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, RandomIntegerGenerator& generator) {
    return NotBuilt<int32_t>("AiWeighting.CalculateWeight");
}

float CalculatePlayOrder(const FullAiWeight& fullWeight) {
    return NotBuilt<float>("AiWeighting.CalculatePlayOrder");
}

}  // namespace AiWeighting
