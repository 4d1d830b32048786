#include "config/modes/ArenaVOData.h"

DESCRIBE(ArenaWeightedVOAudio) {
    FIELD(AudioName);
    FIELD(Weight);
}

DESCRIBE(ArenaVOData) {
    FIELD(ResourceId);
    FIELD(TriggerType);
    FIELD(ContentPackIndex);
    FIELD(WeightedAudio);
    FIELD(ArenaClass);
    FIELD(Scenario);
    FIELD(LaneType);
    FIELD(RankValue);
}
