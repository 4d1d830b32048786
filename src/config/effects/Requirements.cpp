#include "config/effects/Requirements.h"

DESCRIBE(ICardRequirement) {}
DESCRIBE(IPlayerRequirement) {}
DESCRIBE(ILaneRequirement) {}
DESCRIBE(ITriggerRequirement) {}
DESCRIBE(ILaneCardRequirement) {}

DESCRIBE(AttackCardRequirements) {
    FIELD(PlayerRequirements);
    FIELD(CardRequirements);
    FIELD(LaneRequirements);
}

DESCRIBE(PlayCardRequirements) {
    FIELD(PlayerRequirements);
}
