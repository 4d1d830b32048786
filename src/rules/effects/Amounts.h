#pragma once

#include "config/effects/ActionValueData.h"
#include "rules/effects/ActionArguments.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/tests/TestArguments.h"

class RandomIntegerGenerator;

// Finds the numbers that content describes. What a method needs and does not find counts as 0.

int32_t EvaluateValue(const ActionValueData& valueData, const CardConditionalArguments& cardArguments,
                      const PlayerConditionalArguments& playerArguments,
                      const TriggerConditionalArguments& triggerArguments, RandomIntegerGenerator& generator);
// An action evaluates each amount once, before it touches its first target.
int32_t EvaluateValue(const ActionValueData& valueData, const ActionArguments& arguments);

int32_t EvaluateValue(const ConditionalValueData& valueData, const TestArguments& arguments);
