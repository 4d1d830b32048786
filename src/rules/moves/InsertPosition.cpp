/*
 * Turns the place that content describes into a concrete position in a zone. EvaluateValue first
 * picks a lane by the kind of choice, then may switch to the other lane of the creature board if
 * the first is full, and last asks the catalog for a position in that lane. The comparison with
 * the same or other lane counts only for relative and selected places.
 */
#include "rules/moves/InsertPosition.h"

#include "base/Format.h"
#include "base/Log.h"
#include "config/match/LaneSides.h"
#include "rules/effects/ConditionalArguments.h"
#include "rules/state/ServerCardCatalog.h"

DESCRIBE(InsertPosition, Type, Comparison, Lane, Lhs, InsertionType, LaneType, UseOtherLaneIfFull);

// Effects may run without a card of their own, so the log messages need a name that does not
// depend on one.
static std::string SelfName(const CardConditionalArguments& arguments) {
    return arguments.SelfCard ? arguments.SelfCard->GetCardName() : "lane";
}

GameZone::Position InsertPosition::EvaluateValue(const CardConditionalArguments& cardArguments,
                                                 PlayerUniqueId ownerNetworkId, GameZoneName zoneName,
                                                 RandomIntegerGenerator& randomGenerator) const {
    if (!cardArguments.CardCatalog)
        return {};
    const ServerCardCatalog& catalog = *cardArguments.CardCatalog;
    int32_t lane = 0;
    switch (Type) {
        case LaneChoiceType::Constant:
            lane = static_cast<int32_t>(Lane);
            break;
        case LaneChoiceType::Relative:
            lane = FindRelativeLane(cardArguments);
            break;
        case LaneChoiceType::Selected:
            lane = FindSelectedLane(cardArguments);
            break;
        case LaneChoiceType::ByType:
            lane = FindLaneByType(catalog, ownerNetworkId);
            break;
        default:
            // Outside the creature board a random choice stays at lane 0 and draws no number.
            if (zoneName == GameZoneName::CreatureBoard)
                lane = randomGenerator.GenerateInRange(0, 1);
    }

    // A random place may always dodge a full lane, whatever the flag says.
    bool mayDodge = UseOtherLaneIfFull || Type == LaneChoiceType::Random;
    // The range check keeps the -1 of a failed relative lookup away from the mask.
    if (mayDodge && zoneName == GameZoneName::CreatureBoard && (lane == 0 || lane == 1)) {
        BoardLaneMask open = catalog.GatherOpenCreatureBoardLanesMask(ownerNetworkId);
        // The lane changes only if the other one is open. With lane 0 full and lane 1 open the
        // card goes to lane 1; with both full the lane stays, and the catalog decides the outcome.
        if (!BoardLaneMaskUtilities::IsLaneSet(open, lane) &&
            BoardLaneMaskUtilities::IsLaneSet(open, LaneSides::Other(lane)))
            lane = LaneSides::Other(lane);
    }
    return catalog.FindInsertionPosition(ownerNetworkId, zoneName, lane, InsertionType);
}

int32_t InsertPosition::FindRelativeLane(const CardConditionalArguments& cardArguments) const {
    if (const ServerCard* reference = GetReferenceServerCard(cardArguments))
        return Comparison == PositionComparison::OtherLane ? LaneSides::Other(reference->BoardLaneIndex)
                                                           : reference->BoardLaneIndex;
    Log::Error(Format("No relative card found for insertion. Self Card {0}, Role {1}", SelfName(cardArguments), Lhs));
    // Unlike the other lookups, this one does not fall back to lane 0.
    return -1;
}

int32_t InsertPosition::FindSelectedLane(const CardConditionalArguments& cardArguments) const {
    int32_t lane = cardArguments.LaneDecision.LaneIndex;
    if (lane != 0 && lane != 1) {
        Log::Warning(Format("Invalid lane index in decision? Self Card {0}, Lane {1}", SelfName(cardArguments), lane));
        // The comparison still applies after this fallback, so an invalid lane with OtherLane ends
        // up opposite lane 0.
        lane = 0;
    }
    return Comparison == PositionComparison::OtherLane ? LaneSides::Other(lane) : lane;
}

int32_t InsertPosition::FindLaneByType(const ServerCardCatalog& catalog, PlayerUniqueId ownerNetworkId) const {
    for (int32_t lane : {0, 1}) {
        // Either the main or the extra type is enough, and lane 0 wins if both lanes match.
        if (catalog.QueryCreatureBoardLaneType(ownerNetworkId, lane) == LaneType ||
            catalog.QueryCreatureBoardExtraLaneType(ownerNetworkId, lane) == LaneType)
            return lane;
    }
    Log::Error("No lane type found: " + ToString(LaneType));
    return 0;
}

ServerCard* InsertPosition::GetReferenceServerCard(const CardConditionalArguments& cardArguments) const {
    // Lhs has a value even for places that are not relative, so the type must be checked before
    // the role is looked up.
    return Type == LaneChoiceType::Relative ? cardArguments.GetEventRoleCard(Lhs) : nullptr;
}
