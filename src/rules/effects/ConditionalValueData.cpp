/*
 * Lists the fields that describe a `ConditionalValueData`, nested `Values` included.
 */
#include "rules/effects/ConditionalValueData.h"

DESCRIBE(ConditionalValueData, ValueMethod, ConstantValue, ConstantMultiplier, MaxValue, AttributeName,
         RareAttributeName, CardRole, PlayerRole, Selectors, Values);
