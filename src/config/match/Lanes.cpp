/*
 * Lists the serialized fields of lane texts, lane triggers and lane rules.
 */
#include "config/match/Lanes.h"

DESCRIBE(LaneDisplayData, LaneType, TextKey, TitleKey, DescriptionKey, Image);
DESCRIBE(LaneTriggerItem, Conditionals, Trigger);
DESCRIBE(LaneTrigger, Triggers, CreatureSummonRequirements, LaneSummonRequirements, AuraEnchantments, LaneWeight);
