/*
 * Gives the card relation conditions two things each: a DESCRIBE block that lists its fields by
 * name, and a Test that yields a bool for one card. Every Test here takes the same route: it
 * passes its own qualified name as text to NotBuilt<bool> and returns what comes back. The card,
 * the arguments and the listed fields are not read on that route. The blocks come first and the
 * Test bodies follow in the same order, so a condition is kept up in two places. The bodies share
 * no state and may be called in any order.
 */
#include "rules/effects/tests/CardRelationTests.h"

#include "rules/NotBuilt.h"

namespace CardConditionals {

// The block sits inside the namespace, so the bare type name resolves to the CardConditionals
// type. Other namespaces hold conditions too, some under equal names, so a block moved elsewhere
// could bind to a different type.
DESCRIBE(AloneInLane) {
    FIELD(Check);
}

// Is and Value appear together here and in other conditions that carry a number to compare with.
// Keep the pair together when copying this block.
DESCRIBE(CardPosition) {
    FIELD(Is);
    FIELD(Value);
}

// Carries both RelativeComparison and AbsoluteValue next to HowToCompare, so a change to one way
// of comparing has to consider the other field as well.
DESCRIBE(CardsInLaneComparison) {
    FIELD(Owner);
    FIELD(HowToCompare);
    FIELD(RelativeComparison);
    FIELD(AbsoluteValue);
}

DESCRIBE(InLane) {
    FIELD(Check);
    FIELD(Lane);
    FIELD(IgnoreCheckIfLaneMissing);
}

DESCRIBE(InLaneType) {
    FIELD(LaneType);
}

DESCRIBE(InLaneTypeCount) {
    FIELD(LaneTypes);
    FIELD(Is);
    FIELD(Value);
}

// The yes-or-no field is called Same here, as in HasSameName, while most neighbours call theirs
// Check. Content that names fields has to follow the spelling of each type.
DESCRIBE(InSameLane) {
    FIELD(Same);
    FIELD(OtherCard);
    FIELD(UseBoardLaneIndex);
    FIELD(UseItemOwner);
}

DESCRIBE(InTargetedLane) {
    FIELD(Lane);
    FIELD(Owner);
}

DESCRIBE(LaneHasOpenCreatureSpot) {
    FIELD(Lane);
    FIELD(Check);
}

DESCRIBE(SameZoneType) {
    FIELD(Check);
    FIELD(OtherCard);
}

// Differs from ZoneTypeHasRoom only in its second field: this one lists GameZoneName, the other
// GameZoneType. The two are separate types, and neither block lists the other's field.
DESCRIBE(ZoneHasRoom) {
    FIELD(PlayerBoardSide);
    FIELD(GameZoneName);
}

DESCRIBE(ZoneTypeHasRoom) {
    FIELD(PlayerBoardSide);
    FIELD(GameZoneType);
}

DESCRIBE(HasItemEquipped) {
    FIELD(EquipState);
}

DESCRIBE(HasItemSubtypeEquipped) {
    FIELD(ItemSubtype);
    FIELD(Check);
}

// The empty body is deliberate syntax: the condition is described, but it has no fields to list.
// Its Test therefore has no setting of its own to depend on.
DESCRIBE(HasThreeItems) {}

DESCRIBE(IsEquipped) {
    FIELD(Check);
}

DESCRIBE(IsEquippedToRole) {
    FIELD(Wielder);
    FIELD(Check);
}

// Lists Item before Check, whereas SharesCreatureTypeWithWielder lists the same two names the
// other way round. Refer to these fields by name, not by position.
DESCRIBE(IsEquippedWith) {
    FIELD(Item);
    FIELD(Check);
}

DESCRIBE(SharesCreatureTypeWithWielder) {
    FIELD(Check);
    FIELD(Item);
}

DESCRIBE(CardRoleType) {
    FIELD(Check);
    FIELD(Role);
}

DESCRIBE(HasSameName) {
    FIELD(Same);
    FIELD(OtherCard);
}

DESCRIBE(IsDiscardCopy) {
    FIELD(Check);
    FIELD(Role);
}

// The only condition in this group with four fields besides CardsInLaneComparison and InSameLane;
// two of them, LinkedToRole and LinkRole, have similar names and are distinct fields.
DESCRIBE(LinkedTo) {
    FIELD(Check);
    FIELD(LinkedToRole);
    FIELD(LinkType);
    FIELD(LinkRole);
}

DESCRIBE(Relationship) {
    FIELD(OtherCard);
    FIELD(Are);
}

DESCRIBE(SharesAttributeType) {
    FIELD(Check);
    FIELD(OtherCard);
}

DESCRIBE(SharesCreatureType) {
    FIELD(Check);
    FIELD(OtherCard);
}

// Both parameters are unnamed because the body does not use them. The text is a literal, separate
// from the type name, so renaming the type leaves it unchanged and it has to be edited by hand.
bool AloneInLane::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.AloneInLane");
}

bool CardPosition::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.CardPosition");
}

bool CardsInLaneComparison::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.CardsInLaneComparison");
}

bool InLane::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.InLane");
}

bool InLaneType::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.InLaneType");
}

bool InLaneTypeCount::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.InLaneTypeCount");
}

bool InSameLane::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.InSameLane");
}

bool InTargetedLane::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.InTargetedLane");
}

bool LaneHasOpenCreatureSpot::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.LaneHasOpenCreatureSpot");
}

bool SameZoneType::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.SameZoneType");
}

bool ZoneHasRoom::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.ZoneHasRoom");
}

bool ZoneTypeHasRoom::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.ZoneTypeHasRoom");
}

bool HasItemEquipped::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasItemEquipped");
}

bool HasItemSubtypeEquipped::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasItemSubtypeEquipped");
}

// Follows the same path as the conditions that do have fields; the empty description makes no
// difference to the call.
bool HasThreeItems::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasThreeItems");
}

bool IsEquipped::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsEquipped");
}

bool IsEquippedToRole::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsEquippedToRole");
}

bool IsEquippedWith::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsEquippedWith");
}

bool SharesCreatureTypeWithWielder::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.SharesCreatureTypeWithWielder");
}

// The name in the text is CardRoleType, not RoleType, which is a separate condition in
// CollectionConditionals.
bool CardRoleType::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.CardRoleType");
}

bool HasSameName::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasSameName");
}

bool IsDiscardCopy::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsDiscardCopy");
}

bool LinkedTo::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.LinkedTo");
}

bool Relationship::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.Relationship");
}

bool SharesAttributeType::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.SharesAttributeType");
}

bool SharesCreatureType::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.SharesCreatureType");
}

}  // namespace CardConditionals
