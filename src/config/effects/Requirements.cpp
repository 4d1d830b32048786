/*
 * The five requirement interfaces list no fields; the attack and play sets list their requirement
 * lists.
 */
#include "config/effects/Requirements.h"

DESCRIBE(ICardRequirement) {}
DESCRIBE(IPlayerRequirement) {}
DESCRIBE(ILaneRequirement) {}
DESCRIBE(ITriggerRequirement) {}
DESCRIBE(ILaneCardRequirement) {}
DESCRIBE(AttackCardRequirements, PlayerRequirements, CardRequirements, LaneRequirements);
DESCRIBE(PlayCardRequirements, PlayerRequirements);
