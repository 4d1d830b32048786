/*
 * Describes the fields of the requirement types by expanding the lists of the header once more, so
 * a row added there is picked up here as well. The role is a protected member, and `FIELD_AS`
 * gives it its outward name.
 */
#include "rules/effects/NamedRequirements.h"

namespace CardRequirements {
#define DESCRIBE_REQUIREMENT(name, test) \
    DESCRIBE(name) {                     \
        FIELD_AS("LhsCard", _lhsCard);   \
        FIELD(Conditional);              \
    }
CARD_REQUIREMENTS(DESCRIBE_REQUIREMENT)
}  // namespace CardRequirements

namespace TriggerRequirements {
// Trigger requirements keep a `_lhsCard` too, so the macro for cards serves again and is undefined
// after this list.
TRIGGER_REQUIREMENTS(DESCRIBE_REQUIREMENT)
#undef DESCRIBE_REQUIREMENT
}  // namespace TriggerRequirements

namespace PlayerRequirements {
#define DESCRIBE_REQUIREMENT(name, test)   \
    DESCRIBE(name) {                       \
        FIELD_AS("LhsPlayer", _lhsPlayer); \
        FIELD(Conditional);                \
    }
PLAYER_REQUIREMENTS(DESCRIBE_REQUIREMENT)
#undef DESCRIBE_REQUIREMENT
}  // namespace PlayerRequirements

namespace LaneRequirements {
#define DESCRIBE_REQUIREMENT(name, test) \
    DESCRIBE(name) {                     \
        FIELD_AS("LhsLane", _lhsLane);   \
        FIELD(Conditional);              \
    }
LANE_REQUIREMENTS(DESCRIBE_REQUIREMENT)
#undef DESCRIBE_REQUIREMENT
}  // namespace LaneRequirements

namespace LaneCardRequirements {

// Not part of a list, so a new field has to be added here by hand.
DESCRIBE(CardInLaneRequirement) {
    FIELD_AS("LhsLaneType", _lhsLaneType);
    FIELDS(LhsLaneIndex, Conditional);
}

}  // namespace LaneCardRequirements
