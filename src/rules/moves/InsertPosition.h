#pragma once

#include "config/effects/Roles.h"
#include "config/match/GameZone.h"

class ServerCard;
class ServerCardCatalog;
struct CardConditionalArguments;

ENUM(LaneIndexEnum, int32_t, Left, Right);

// Where an effect puts a card, as content says it.
struct InsertPosition {
    DESCRIBED(InsertPosition)
    NESTED_ENUM(LaneChoiceType, int32_t, Constant, Relative, Selected, Random, ByType);
    NESTED_ENUM(PositionComparison, int32_t, SameLane, OtherLane);

    LaneChoiceType Type = LaneChoiceType::Constant;
    PositionComparison Comparison = PositionComparison::SameLane;
    LaneIndexEnum Lane = LaneIndexEnum::Left;
    // The card that a relative place starts from.
    CardRole Lhs = CardRole::Self;
    CardInsertionType InsertionType = CardInsertionType::Bottom;
    CardLaneType LaneType = CardLaneType::None;
    bool UseOtherLaneIfFull = false;

    // No position when there is no room.
    GameZone::Position EvaluateValue(const CardConditionalArguments& cardArguments, PlayerUniqueId ownerNetworkId,
                                     GameZoneName zoneName, RandomIntegerGenerator& randomGenerator) const;
    // None unless the place is relative to a card.
    ServerCard* GetReferenceServerCard(const CardConditionalArguments& cardArguments) const;

private:
    int32_t FindRelativeLane(const CardConditionalArguments& cardArguments) const;
    int32_t FindSelectedLane(const CardConditionalArguments& cardArguments) const;
    int32_t FindLaneByType(const ServerCardCatalog& catalog, PlayerUniqueId ownerNetworkId) const;
};
