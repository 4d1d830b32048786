#include "config/effects/ActionValueData.h"

DESCRIBE(ActionValueData) {
    FIELD(ValueMethod);
    FIELD(ConstantValue);
    FIELD(ConstantMultiplier);
    FIELD(MinRandom);
    FIELD(MaxRandom);
    FIELD(MinValue);
    FIELD(MaxValue);
    FIELD(AttributeName);
    FIELD(RareAttributeName);
    FIELD(CardRole);
    FIELD(PlayerRole);
    FIELD(Selectors);
    FIELD(AllPlayers);
    FIELD(JournalType);
    FIELD(TimeWindow);
}
