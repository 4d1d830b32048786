#include "rules/effects/ConditionalValueData.h"

DESCRIBE(ConditionalValueData) {
    FIELDS(ValueMethod, ConstantValue, ConstantMultiplier, MaxValue, AttributeName, RareAttributeName, CardRole,
           PlayerRole, Selectors, Values);
}
