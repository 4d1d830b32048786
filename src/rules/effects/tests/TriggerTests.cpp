/*
 * Lists the fields of the trigger conditions and defines their Evaluate methods, each of which
 * returns what NotBuilt gives for its name.
 */
#include "rules/effects/tests/TriggerTests.h"

#include "rules/NotBuilt.h"

namespace TriggerConditionals {

DESCRIBE(TriggerAttribute) {
    FIELD(AttributeType);
}

DESCRIBE(TriggerAttributeIsKeyword) {}

DESCRIBE(TriggerHuntValue) {
    FIELD(Test);
    FIELD(Type);
}

DESCRIBE(TriggerValue) {
    FIELD(Is);
    FIELD(Value);
}

// The argument has a name but is not read. The string ends in the method name, which the strings
// of the player conditions leave out.
bool TriggerAttribute::Evaluate(const TriggerConditionalArguments& arguments) const {
    return NotBuilt<bool>("TriggerConditionals.TriggerAttribute.Evaluate");
}

bool TriggerAttributeIsKeyword::Evaluate(const TriggerConditionalArguments& arguments) const {
    return NotBuilt<bool>("TriggerConditionals.TriggerAttributeIsKeyword.Evaluate");
}

bool TriggerHuntValue::Evaluate(const TriggerConditionalArguments& arguments) const {
    return NotBuilt<bool>("TriggerConditionals.TriggerHuntValue.Evaluate");
}

bool TriggerValue::Evaluate(const TriggerConditionalArguments& arguments) const {
    return NotBuilt<bool>("TriggerConditionals.TriggerValue.Evaluate");
}

}  // namespace TriggerConditionals
