#include "config/match/Lanes.h"

DESCRIBE(LaneDisplayData) {
    FIELD(LaneType);
    FIELD(TextKey);
    FIELD(TitleKey);
    FIELD(DescriptionKey);
    FIELD(Image);
}

DESCRIBE(LaneTriggerItem) {
    FIELD(Conditionals);
    FIELD(Trigger);
}

DESCRIBE(LaneTrigger) {
    FIELD(Triggers);
    FIELD(CreatureSummonRequirements);
    FIELD(LaneSummonRequirements);
    FIELD(AuraEnchantments);
    FIELD(LaneWeight);
}
