#pragma once

#include "config/match/AiWeights.h"
#include "rules/effects/ActionArguments.h"

class RandomIntegerGenerator;

// Turns the weights of content into numbers.
namespace AiWeighting {

// The generator is for amounts that content leaves to chance.
//
// Weights whose requirements do not hold count for nothing.
int32_t CalculateWeight(const std::vector<AiWeight>& weights, int32_t triggerValue, const ActionArguments& arguments,
                        const LaneConditionalArguments& lanes, RandomIntegerGenerator& generator);
int32_t CalculateWeight(const FullAiWeight& fullWeight, const ActionArguments& arguments,
                        const LaneConditionalArguments& lanes, RandomIntegerGenerator& generator);
// The card with the lowest goes first; 99 when no weight has a say.
float CalculatePlayOrder(const FullAiWeight& fullWeight);

}  // namespace AiWeighting
