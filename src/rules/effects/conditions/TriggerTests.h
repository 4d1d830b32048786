/*
 * Declares conditions on a trigger's attribute or value, with fields for the settings that the
 * tests compare against.
 */
#pragma once

#include "config/cards/Mechanics.h"
#include "rules/effects/conditions/TestArguments.h"

namespace TriggerConditionals {

struct TriggerAttribute final : ITriggerConditionalExpression {
    TRIGGER_TEST(TriggerAttribute)

    ::AttributeType AttributeType = ::AttributeType::None;
};

struct TriggerAttributeIsKeyword final : ITriggerConditionalExpression {
    TRIGGER_TEST(TriggerAttributeIsKeyword)
};

struct TriggerHuntValue final : ITriggerConditionalExpression {
    TRIGGER_TEST(TriggerHuntValue)

    IsOrNot Test = IsOrNot::Is;
    TreasureHuntType Type = TreasureHuntType::None;
};

// Left at its defaults, it asks whether the trigger's value is less than 0, so -1 passes and 0
// does not.
struct TriggerValue final : ITriggerConditionalExpression {
    TRIGGER_TEST(TriggerValue)

    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

}  // namespace TriggerConditionals
