/*
 * Lists the fields of an amount, in the order the header declares them.
 */
#include "config/effects/ActionValueData.h"

DESCRIBE(ActionValueData, ValueMethod, ConstantValue, ConstantMultiplier, MinRandom, MaxRandom, MinValue, MaxValue,
         AttributeName, RareAttributeName, CardRole, PlayerRole, Selectors, AllPlayers, JournalType, TimeWindow);
