/*
 * Answers yes-or-no questions about a trigger from the attribute or value held in its arguments,
 * without changing any state.
 */
#include "rules/effects/conditions/TriggerTests.h"

#include "rules/state/EnchantmentUtilities.h"

namespace TriggerConditionals {

DESCRIBE(TriggerAttribute, AttributeType);
DESCRIBE(TriggerAttributeIsKeyword) {}
DESCRIBE(TriggerHuntValue, Test, Type);
DESCRIBE(TriggerValue, Is, Value);

bool TriggerAttribute::Evaluate(const TriggerConditionalArguments& arguments) const {
    return arguments.TriggerAttribute == AttributeType;
}

bool TriggerAttributeIsKeyword::Evaluate(const TriggerConditionalArguments& arguments) const {
    return EnchantmentUtilities::IsKeywordEnchantment(arguments.TriggerAttribute);
}

bool TriggerHuntValue::Evaluate(const TriggerConditionalArguments& arguments) const {
    // The trigger holds the hunt type as a plain integer, so the enum is cast before comparing.
    // Test is then applied to the outcome.
    return Answers(Test, arguments.TriggerValue == static_cast<int32_t>(Type));
}

bool TriggerValue::Evaluate(const TriggerConditionalArguments& arguments) const {
    return Compare(arguments.TriggerValue, Is, Value);
}

}  // namespace TriggerConditionals
