/*
 * Declares the settings of tests that judge a card definition instead of a card in play. Each
 * struct derives from CollectionTest and keeps its settings in public fields with defaults.
 * Several names, such as Subtype and IsUnique, also exist in CardConditionals, and the namespace
 * keeps the two sets apart.
 */
#pragma once

#include "config/cards/CardRarity.h"
#include "config/match/GameZone.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

// Tests of cards that are not in the match: they find what chance may draw.
namespace CollectionConditionals {

struct AttributeValue final : CollectionTest {
    COLLECTION_TEST(AttributeValue)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData ValueData;
};

struct InPlayerStartingDeck final : CollectionTest {
    COLLECTION_TEST(InPlayerStartingDeck)

    PlayerRole Role = PlayerRole::Self;
    IsOrNot Check = IsOrNot::Is;
};

struct InPlayerZone final : CollectionTest {
    COLLECTION_TEST(InPlayerZone)

    PlayerRole Role = PlayerRole::Self;
    IsOrNot Check = IsOrNot::Is;
    GameZoneTypeMask ZoneTypeMask;
};

struct IsUnique final : CollectionTest {
    COLLECTION_TEST(IsUnique)

    IsOrNot Check = IsOrNot::Is;
};

// The field CardRarity shares its type's name, hence the leading `::`. RoleType does the same with
// CardRole.
struct Rarity final : CollectionTest {
    COLLECTION_TEST(Rarity)

    IsOrNot Check = IsOrNot::Is;
    ::CardRarity CardRarity = ::CardRarity::Common;
};

struct RoleType final : CollectionTest {
    COLLECTION_TEST(RoleType)

    IsOrNot Check = IsOrNot::Is;
    ::CardRole CardRole = ::CardRole::Self;
};

struct Subtype final : CollectionTest {
    COLLECTION_TEST(Subtype)

    IsOrNot Check = IsOrNot::Is;
    CardSubtype SubtypeName = CardSubtype::Creature;
};

}  // namespace CollectionConditionals
