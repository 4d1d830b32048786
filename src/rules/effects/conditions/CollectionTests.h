#pragma once

#include "config/cards/CardRarity.h"
#include "config/match/GameZone.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

// Tests of cards that are not in the match: they find what chance may draw.
namespace CollectionConditionals {

struct AttributeValue final : CollectionTest {
    DESCRIBED(AttributeValue, CollectionTest)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData ValueData;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

struct InPlayerStartingDeck final : CollectionTest {
    DESCRIBED(InPlayerStartingDeck, CollectionTest)

    PlayerRole Role = PlayerRole::Self;
    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

struct InPlayerZone final : CollectionTest {
    DESCRIBED(InPlayerZone, CollectionTest)

    PlayerRole Role = PlayerRole::Self;
    IsOrNot Check = IsOrNot::Is;
    GameZoneTypeMask ZoneTypeMask;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

struct IsUnique final : CollectionTest {
    DESCRIBED(IsUnique, CollectionTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

struct Rarity final : CollectionTest {
    DESCRIBED(Rarity, CollectionTest)

    IsOrNot Check = IsOrNot::Is;
    ::CardRarity CardRarity = ::CardRarity::Common;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

struct RoleType final : CollectionTest {
    DESCRIBED(RoleType, CollectionTest)

    IsOrNot Check = IsOrNot::Is;
    ::CardRole CardRole = ::CardRole::Self;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

struct Subtype final : CollectionTest {
    DESCRIBED(Subtype, CollectionTest)

    IsOrNot Check = IsOrNot::Is;
    CardSubtype SubtypeName = CardSubtype::Creature;

private:
    bool Test(const Card& lhs, const TestArguments& arguments) const override;
};

}  // namespace CollectionConditionals
