#pragma once

#include "config/cards/Mechanics.h"
#include "rules/effects/conditions/TestArguments.h"

namespace TriggerConditionals {

struct TriggerAttribute final : ITriggerConditionalExpression {
    DESCRIBED(TriggerAttribute, ITriggerConditionalExpression)

    ::AttributeType AttributeType = ::AttributeType::None;

    bool Evaluate(const TriggerConditionalArguments& arguments) const override;
};

struct TriggerAttributeIsKeyword final : ITriggerConditionalExpression {
    DESCRIBED(TriggerAttributeIsKeyword, ITriggerConditionalExpression)

    bool Evaluate(const TriggerConditionalArguments& arguments) const override;
};

struct TriggerHuntValue final : ITriggerConditionalExpression {
    DESCRIBED(TriggerHuntValue, ITriggerConditionalExpression)

    IsOrNot Test = IsOrNot::Is;
    TreasureHuntType Type = TreasureHuntType::None;

    bool Evaluate(const TriggerConditionalArguments& arguments) const override;
};

struct TriggerValue final : ITriggerConditionalExpression {
    DESCRIBED(TriggerValue, ITriggerConditionalExpression)

    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

    bool Evaluate(const TriggerConditionalArguments& arguments) const override;
};

}  // namespace TriggerConditionals
