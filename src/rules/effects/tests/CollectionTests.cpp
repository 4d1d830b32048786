/*
 * Describes conditions that are asked of a Card rather than a ServerCard, so they do not take the
 * in-match type that the CardConditionals tests receive. Each block lists the fields of one type,
 * and each Test returns NotBuilt<bool> for that type's prefixed name without reading the card or
 * the fields.
 */
#include "rules/effects/tests/CollectionTests.h"

#include "rules/NotBuilt.h"

namespace CollectionConditionals {

// Uses ValueData, not Value, for the operand beside Is; the type of the same name in
// CardConditionals uses Value.
DESCRIBE(AttributeValue) {
    FIELD(AttributeName);
    FIELD(Is);
    FIELD(ValueData);
}

DESCRIBE(InPlayerStartingDeck) {
    FIELD(Role);
    FIELD(Check);
}

DESCRIBE(InPlayerZone) {
    FIELD(Role);
    FIELD(Check);
    FIELD(ZoneTypeMask);
}

DESCRIBE(IsUnique) {
    FIELD(Check);
}

DESCRIBE(Rarity) {
    FIELD(Check);
    FIELD(CardRarity);
}

DESCRIBE(RoleType) {
    FIELD(Check);
    FIELD(CardRole);
}

DESCRIBE(Subtype) {
    FIELD(Check);
    FIELD(SubtypeName);
}

bool AttributeValue::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.AttributeValue");
}

bool InPlayerStartingDeck::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.InPlayerStartingDeck");
}

bool InPlayerZone::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.InPlayerZone");
}

// Shares its type name with a CardConditionals condition, so the prefix in the text is what
// separates the two.
bool IsUnique::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.IsUnique");
}

bool Rarity::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.Rarity");
}

bool RoleType::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.RoleType");
}

bool Subtype::Test(const Card&, const TestArguments&) const {
    return NotBuilt<bool>("CollectionConditionals.Subtype");
}

}  // namespace CollectionConditionals
