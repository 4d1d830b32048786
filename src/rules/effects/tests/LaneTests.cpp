/*
 * Describes conditions asked of a lane, then one in a second namespace that is asked of a lane
 * type and lane index. The entry point is Evaluate instead of Test, and it receives separate
 * argument bundles for lane, card and player. Each body returns NotBuilt<bool> for a name that
 * ends in the method as well as the type, and reads none of its parameters. The functions are
 * independent of each other.
 */
#include "rules/effects/tests/LaneTests.h"

#include "rules/NotBuilt.h"

namespace LaneConditionals {

DESCRIBE(CardCountInLane) {
    FIELD(Is);
    FIELD(Value);
    FIELD(CardSelectors);
}

DESCRIBE(CityGatesCheck) {
    FIELD(CardRole);
}

DESCRIBE(FullLane) {
    FIELD(Check);
    FIELD(IgnoreDuringBetrayPrep);
}

DESCRIBE(LaneIndex) {
    FIELD(Lane);
}

DESCRIBE(LaneOwner) {
    FIELD(OwnedBy);
    FIELD(PlayerRole);
}

// The same three fields as InLaneTypeCount in CardConditionals, but this condition is evaluated on
// a lane identifier, not on a card.
DESCRIBE(LaneTypeCount) {
    FIELD(LaneTypes);
    FIELD(Is);
    FIELD(Value);
}

// Has two selector fields with Is between them and no Value, whereas CardCountInLane has one
// selector field and a Value. The side a selector is placed on matters for any comparison that is
// not symmetric.
DESCRIBE(RelativeCardCountInLane) {
    FIELD(FirstSelectors);
    FIELD(Is);
    FIELD(SecondSelectors);
}

// The parameters are named but unused here, unlike the Test methods of the card conditions, which
// leave theirs unnamed.
bool CardCountInLane::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                               const CardConditionalArguments& cardArguments,
                               const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.CardCountInLane.Evaluate");
}

bool CityGatesCheck::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                              const CardConditionalArguments& cardArguments,
                              const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.CityGatesCheck.Evaluate");
}

// Static, so it has no access to CardRole: the card, the catalog and the target lane index all
// come from the caller. Evaluate does not call it, and the method suffix in the text keeps the two
// entry points distinct.
bool CityGatesCheck::StaticEvaluate(const ServerCard& card, const ServerCardCatalog& cardCatalog, int32_t toLaneIndex) {
    return NotBuilt<bool>("LaneConditionals.CityGatesCheck.StaticEvaluate");
}

bool FullLane::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                        const CardConditionalArguments& cardArguments,
                        const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.FullLane.Evaluate");
}

bool LaneIndex::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                         const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.LaneIndex.Evaluate");
}

bool LaneOwner::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                         const CardConditionalArguments& cardArguments,
                         const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.LaneOwner.Evaluate");
}

bool LaneTypeCount::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                             const CardConditionalArguments& cardArguments,
                             const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.LaneTypeCount.Evaluate");
}

bool RelativeCardCountInLane::Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                                       const CardConditionalArguments& cardArguments,
                                       const PlayerConditionalArguments& playerArguments) const {
    return NotBuilt<bool>("LaneConditionals.RelativeCardCountInLane.Evaluate");
}

}  // namespace LaneConditionals

namespace LaneCardConditionals {

// Lives in LaneCardConditionals, apart from the lane conditions above, because its Evaluate has a
// different signature.
DESCRIBE(CardInLane) {
    FIELD(Condition);
    FIELD(CardRole);
    FIELD(UseBoardLaneIndex);
}

// Takes the lane as a type and an index rather than a LaneIdentifier, and gets card arguments
// only, with no lane or player bundle. It cannot stand in for the Evaluate of the LaneConditionals
// types.
bool CardInLane::Evaluate(CardLaneType lhs, int32_t lhsLaneIndex, const CardConditionalArguments& arguments) const {
    return NotBuilt<bool>("LaneCardConditionals.CardInLane.Evaluate");
}

}  // namespace LaneCardConditionals
