/*
 * Lists the serialized fields of the arena announcer's lines.
 */
#include "config/modes/ArenaVOData.h"

DESCRIBE(ArenaWeightedVOAudio, AudioName, Weight);
DESCRIBE(ArenaVOData, ResourceId, TriggerType, ContentPackIndex, WeightedAudio, ArenaClass, Scenario, LaneType,
         RankValue);
