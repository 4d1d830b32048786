#include "rules/effects/ConditionalValueData.h"

DESCRIBE(ConditionalValueData) {
    FIELD(ValueMethod);
    FIELD(ConstantValue);
    FIELD(ConstantMultiplier);
    FIELD(MaxValue);
    FIELD(AttributeName);
    FIELD(RareAttributeName);
    FIELD(CardRole);
    FIELD(PlayerRole);
    FIELD(Selectors);
    FIELD(Values);
}
