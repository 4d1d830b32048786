#include "config/match/Lanes.h"

DESCRIBE(LaneDisplayData) {
    FIELDS(LaneType, TextKey, TitleKey, DescriptionKey, Image);
}

DESCRIBE(LaneTriggerItem) {
    FIELDS(Conditionals, Trigger);
}

DESCRIBE(LaneTrigger) {
    FIELDS(Triggers, CreatureSummonRequirements, LaneSummonRequirements, AuraEnchantments, LaneWeight);
}
