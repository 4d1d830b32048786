#include "rules/effects/Amounts.h"

#include "rules/NotBuilt.h"

int32_t EvaluateValue(const ActionValueData& valueData, const CardConditionalArguments& cardArguments, const PlayerConditionalArguments& playerArguments, const TriggerConditionalArguments& triggerArguments, RandomIntegerGenerator& generator) {
    return NotBuilt<int32_t>("EvaluateValue");
}

int32_t EvaluateValue(const ActionValueData& valueData, const ActionArguments& arguments) {
    return NotBuilt<int32_t>("EvaluateValue");
}

int32_t EvaluateValue(const ConditionalValueData& valueData, const TestArguments& arguments) {
    return NotBuilt<int32_t>("EvaluateValue");
}

