/*
 * Describes the conditions that ask about a single card's own state, and defines how each one
 * answers. A DESCRIBE block lists the fields of a condition, and its Test returns the result of
 * NotBuilt<bool>, called with the name of that condition. The answer does not draw on the card,
 * the arguments or the fields. One type also has a static entry point, which makes a call of its
 * own instead of sharing the one in Test. No state passes between the functions.
 */
#include "rules/effects/tests/CardStateTests.h"

#include "rules/NotBuilt.h"

namespace CardConditionals {

DESCRIBE(ActionCountThisTurn) {
    FIELD(Is);
    FIELD(Value);
}

// CollectionConditionals has an AttributeValue too. That one lists ValueData where this one lists
// Value, and it has no UseWielderAsSource, so the two descriptions cannot be swapped.
DESCRIBE(AttributeValue) {
    FIELD(AttributeName);
    FIELD(Is);
    FIELD(Value);
    FIELD(UseWielderAsSource);
}

DESCRIBE(CheckActionLevel) {
    FIELD(Check);
    FIELD(Is);
    FIELD(Owner);
    FIELD(Value);
}

// Current_Health is spelled with an underscore, unlike the other fields in these blocks. The
// spelling is part of the name, so tidying it here alone would break the match with the member.
DESCRIBE(CurrentHealthValue) {
    FIELD(Current_Health);
    FIELD(HealthValue);
}

DESCRIBE(Damaged) {
    FIELD(Check);
}

DESCRIBE(EnteredDiscardThisTurn) {
    FIELD(Check);
}

// No fields are listed, so two instances of this condition cannot be told apart by described
// settings.
DESCRIBE(ForsakenChampionMatch) {}

DESCRIBE(HasAllStandardKeywords) {
    FIELD(Check);
}

// Check is the sole field, so the description offers no place to name one particular keyword.
// HasAllStandardKeywords has the same shape but is a type of its own.
DESCRIBE(HasStandardKeyword) {
    FIELD(Check);
}

DESCRIBE(HasTreasureHunt) {
    FIELD(Check);
    FIELD(RequireActiveHunt);
    FIELD(UseWielderAsHunter);
}

DESCRIBE(HasTriggerType) {
    FIELD(TriggerType);
    FIELD(ExcludeSelfGrantedEffects);
}

DESCRIBE(IsDamageAction) {
    FIELD(Check);
}

// The field is named Dying rather than Check; IsRevealed likewise uses Revealed.
DESCRIBE(IsDying) {
    FIELD(Dying);
}

DESCRIBE(IsFrozen) {
    FIELD(Check);
    FIELD(IsPermanent);
}

DESCRIBE(IsLegendary) {
    FIELD(Check);
}

DESCRIBE(IsRevealed) {
    FIELD(Revealed);
}

DESCRIBE(IsUnique) {
    FIELD(Check);
}

DESCRIBE(MatchesCardResource) {
    FIELD(Check);
    FIELD(SpecificMatch);
}

DESCRIBE(MayAttack) {
    FIELD(RespectAttackRequirements);
    FIELD(RespectCannotAttackAttribute);
}

DESCRIBE(NumTimesAbilityUsed) {
    FIELD(Is);
    FIELD(Value);
}

// Has the same two fields as Zone further down. Only the type tells the two conditions apart, so
// copying settings from one to the other still fits the fields while changing the question asked.
DESCRIBE(PreviousZone) {
    FIELD(Check);
    FIELD(ZoneTypeMask);
}

DESCRIBE(RareAttributeValue) {
    FIELD(AttributeName);
    FIELD(Is);
    FIELD(Value);
}

DESCRIBE(Silenced) {
    FIELD(Check);
}

DESCRIBE(StartedInCurrentOwnersDeck) {
    FIELD(Check);
}

// CollectionConditionals has a Subtype with the first two fields but without TestSubtypesOfDouble,
// so that setting exists only for this one.
DESCRIBE(Subtype) {
    FIELD(Check);
    FIELD(SubtypeName);
    FIELD(TestSubtypesOfDouble);
}

// Lists Subtypes in the plural together with Is and Value, where Subtype has a single SubtypeName
// and no number.
DESCRIBE(SubtypeCount) {
    FIELD(Subtypes);
    FIELD(Is);
    FIELD(Value);
}

DESCRIBE(SummonedThisTurn) {
    FIELD(Check);
}

DESCRIBE(TurnsInZone) {
    FIELD(TurnComparison);
    FIELD(Value);
}

DESCRIBE(Weakened) {
    FIELD(Check);
}

DESCRIBE(Zone) {
    FIELD(Check);
    FIELD(ZoneTypeMask);
}

bool ActionCountThisTurn::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.ActionCountThisTurn");
}

// The prefix in the text matters: CollectionConditionals has an AttributeValue as well, and
// without the prefix both would report the same name.
bool AttributeValue::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.AttributeValue");
}

bool CheckActionLevel::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.CheckActionLevel");
}

bool CurrentHealthValue::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.CurrentHealthValue");
}

bool Damaged::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.Damaged");
}

bool EnteredDiscardThisTurn::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.EnteredDiscardThisTurn");
}

bool ForsakenChampionMatch::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.ForsakenChampionMatch");
}

bool HasAllStandardKeywords::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasAllStandardKeywords");
}

bool HasStandardKeyword::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasStandardKeyword");
}

bool HasTreasureHunt::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasTreasureHunt");
}

bool HasTriggerType::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.HasTriggerType");
}

// Being static, it needs no configured instance and cannot read the Check field; a caller passes
// the IsOrNot value directly. Its text has no namespace prefix, which distinguishes this call from
// the one made by Test.
bool IsDamageAction::StaticExecute(const Card&, IsOrNot) {
    return NotBuilt<bool>("IsDamageAction");
}

// Does not go through StaticExecute, so a change made there has no effect here. The prefixed text
// shows which of the two was reached.
bool IsDamageAction::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsDamageAction");
}

bool IsDying::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsDying");
}

bool IsFrozen::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsFrozen");
}

bool IsLegendary::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsLegendary");
}

bool IsRevealed::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsRevealed");
}

bool IsUnique::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.IsUnique");
}

bool MatchesCardResource::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.MatchesCardResource");
}

bool MayAttack::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.MayAttack");
}

bool NumTimesAbilityUsed::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.NumTimesAbilityUsed");
}

bool PreviousZone::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.PreviousZone");
}

bool RareAttributeValue::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.RareAttributeValue");
}

bool Silenced::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.Silenced");
}

bool StartedInCurrentOwnersDeck::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.StartedInCurrentOwnersDeck");
}

bool Subtype::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.Subtype");
}

bool SubtypeCount::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.SubtypeCount");
}

bool SummonedThisTurn::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.SummonedThisTurn");
}

bool TurnsInZone::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.TurnsInZone");
}

bool Weakened::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.Weakened");
}

// Const, like every Test here, so evaluating a condition cannot assign to its ordinary fields.
bool Zone::Test(const ServerCard&, const TestArguments&) const {
    return NotBuilt<bool>("CardConditionals.Zone");
}

}  // namespace CardConditionals
