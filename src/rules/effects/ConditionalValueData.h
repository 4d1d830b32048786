#pragma once

#include "config/cards/AttributeType.h"
#include "config/effects/Conditionals.h"
#include "config/effects/Roles.h"

ENUM(ConditionalValueMethod, int32_t, Constant, CountOfSelector, ValueOfPlayerAttribute, ValueOfPlayerRareAttribute,
     ValueOfCardAttribute, ValueOfCardHealth, ValueOfCardRareAttribute, TriggerValue, HighestAttributeValueFromPool,
     HighestRareAttributeValueFromPool, HighestCurrentHealthValueFromPool, AiCardValue, SumValues, TotalEmpowerCount,
     NumStartingDeckColors);

// The number that a test compares with. Unlike the amount of an action it has no lower bound.
struct ConditionalValueData {
    DESCRIBED(ConditionalValueData)

    ConditionalValueMethod ValueMethod = ConditionalValueMethod::Constant;
    int32_t ConstantValue = 0;
    // 0 counts as 1.
    int32_t ConstantMultiplier = 0;
    // 0 for no upper bound.
    int32_t MaxValue = 0;
    AttributeType AttributeName = AttributeType::None;
    RareAttributeType RareAttributeName = RareAttributeType::None;
    ::CardRole CardRole = CardRole::Self;
    ::PlayerRole PlayerRole = PlayerRole::Self;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    // For `SumValues`.
    std::vector<ConditionalValueData> Values;

    ConditionalValueData() = default;
    explicit ConditionalValueData(int32_t constantValue) : ConstantValue(constantValue) {}
};
