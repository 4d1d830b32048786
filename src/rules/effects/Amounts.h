#pragma once

#include "config/effects/ActionValueData.h"
#include "rules/effects/ActionArguments.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

class RandomIntegerGenerator;
enum class EnchantmentAttributeModificationType : int32_t;

// Finds the numbers that content describes. What a method needs and does not find counts as 0.

int32_t EvaluateValue(const ActionValueData& valueData, const CardConditionalArguments& cardArguments,
                      const PlayerConditionalArguments& playerArguments,
                      const TriggerConditionalArguments& triggerArguments, RandomIntegerGenerator& generator);
int32_t EvaluateValue(const ActionValueData& valueData, const ActionArguments& arguments);

int32_t EvaluateValue(const ConditionalValueData& valueData, const TestArguments& arguments);

// The new value of a counter, which may be negative.
int32_t ModifyCounter(int32_t current, EnchantmentAttributeModificationType modificationType, int32_t value);
