#include "rules/moves/InsertPosition.h"

#include "rules/NotBuilt.h"

DESCRIBE(InsertPosition) {
    FIELD(Type);
    FIELD(Comparison);
    FIELD(Lane);
    FIELD(Lhs);
    FIELD(InsertionType);
    FIELD(LaneType);
    FIELD(UseOtherLaneIfFull);
}

GameZone::Position InsertPosition::EvaluateValue(const CardConditionalArguments& cardArguments,
                                                 PlayerUniqueId ownerNetworkId, GameZoneName zoneName,
                                                 const LaneIdentifier& laneDecision,
                                                 RandomIntegerGenerator& randomGenerator) const {
    return NotBuilt<GameZone::Position>("InsertPosition.EvaluateValue");
}

ServerCard* InsertPosition::GetReferenceServerCard(const CardConditionalArguments& cardArguments) const {
    return NotBuilt<ServerCard*>("InsertPosition.GetReferenceServerCard");
}
