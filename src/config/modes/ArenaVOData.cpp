#include "config/modes/ArenaVOData.h"

DESCRIBE(ArenaWeightedVOAudio) {
    FIELDS(AudioName, Weight);
}

DESCRIBE(ArenaVOData) {
    FIELDS(ResourceId, TriggerType, ContentPackIndex, WeightedAudio, ArenaClass, Scenario, LaneType, RankValue);
}
