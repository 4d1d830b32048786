#pragma once

#include "config/match/AiWeights.h"
#include "rules/effects/ConditionalArguments.h"

class RandomIntegerGenerator;

// Turns the weights of content into numbers.
namespace AiWeighting {

int32_t CalculateWeight(const AiWeight& weight, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, int32_t triggerValue,
                        RandomIntegerGenerator& generator);
int32_t CalculateWeight(const std::vector<AiWeight>& weights, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, int32_t triggerValue,
                        RandomIntegerGenerator& generator);
int32_t CalculateWeight(const FullAiWeight& fullWeight, const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments,
                        const LaneConditionalArguments& laneArguments, RandomIntegerGenerator& generator);
// Lower goes first; 99 without a say.
float CalculatePlayOrder(const FullAiWeight& fullWeight);

}  // namespace AiWeighting
