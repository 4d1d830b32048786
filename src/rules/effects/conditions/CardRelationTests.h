/*
 * Declares the settings of tests on a card's lane and zone, its equipment, and what it shares with
 * or owes to another card. Each struct derives from CardTest and keeps its settings in public
 * fields, whose defaults hold until something else is set. Where a CardRole field names a card, it
 * does so by role and starts as Self. Four tests also override WithoutSubject, and there the
 * result depends on the polarity setting alone. IsDiscardCopy has a second use: the trigger tests
 * look for its class among the selectors of an effect.
 */
#pragma once

#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"
#include "rules/moves/InsertPosition.h"
#include "rules/state/CardRecords.h"

// Tests of where a card stands, what it carries, and what it has to do with another card.
namespace CardConditionals {

struct AloneInLane final : CardTest {
    CARD_TEST(AloneInLane)

    IsOrNot Check = IsOrNot::Is;
};

struct CardPosition final : CardTest {
    CARD_TEST(CardPosition)

    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;
};

struct CardsInLaneComparison final : CardTest {
    CARD_TEST(CardsInLaneComparison)
    NESTED_ENUM(ComparisonStyle, int32_t, Relative, Absolute);

    OwnerRequirement Owner = OwnerRequirement::SamePlayer;
    ComparisonStyle HowToCompare = ComparisonStyle::Relative;
    ComparisonType RelativeComparison = ComparisonType::LessThan;
    int32_t AbsoluteValue = 0;
};

struct InLane final : CardTest {
    CARD_TEST(InLane)

    IsInOrNot Check = IsInOrNot::IsIn;
    LaneIndexEnum Lane = LaneIndexEnum::Left;
    bool IgnoreCheckIfLaneMissing = false;
};

struct InLaneType final : CardTest {
    CARD_TEST(InLaneType)

    CardLaneType LaneType = CardLaneType::None;
};

struct InLaneTypeCount final : CardTest {
    CARD_TEST(InLaneTypeCount)

    std::vector<CardLaneType> LaneTypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

struct InSameLane final : CardTest {
    CARD_TEST(InSameLane)

    IsOrNot Same = IsOrNot::Is;
    CardRole OtherCard = CardRole::Self;
    bool UseBoardLaneIndex = false;
    bool UseItemOwner = false;
};

// The nested OwnerRequirement hides the wider one that CardsInLaneComparison uses, so values of
// the two types can't be exchanged.
struct InTargetedLane final : CardTest {
    CARD_TEST(InTargetedLane)
    NESTED_ENUM(LaneRequirement, int32_t, SameLane, OtherLane, AnyLane);
    NESTED_ENUM(OwnerRequirement, int32_t, SamePlayer, OtherPlayer, AnyPlayer);

    LaneRequirement Lane = LaneRequirement::SameLane;
    OwnerRequirement Owner = OwnerRequirement::SamePlayer;
};

// LaneRequirement is a type of its own here, with two values instead of the three in
// InTargetedLane.
struct LaneHasOpenCreatureSpot final : CardTest {
    CARD_TEST(LaneHasOpenCreatureSpot)
    NESTED_ENUM(LaneRequirement, int32_t, Same, Other);
    NESTED_ENUM(Requirement, int32_t, HasOpen, AllFilled);

    LaneRequirement Lane = LaneRequirement::Same;
    Requirement Check = Requirement::HasOpen;
};

struct SameZoneType final : CardTest {
    CARD_TEST(SameZoneType)
    NESTED_ENUM(Requirement, int32_t, Same, Different);

    Requirement Check = Requirement::Same;
    CardRole OtherCard = CardRole::Self;
};

// The field GameZoneName has the same name as its type, so the type needs the leading `::` to be
// found inside the struct.
struct ZoneHasRoom final : CardTest {
    CARD_TEST(ZoneHasRoom)

    PlayerRole PlayerBoardSide = PlayerRole::Self;
    ::GameZoneName GameZoneName = ::GameZoneName::None;
};

// GameZoneType is value-initialised, so it has a definite start value although no enumerator is
// named.
struct ZoneTypeHasRoom final : CardTest {
    CARD_TEST(ZoneTypeHasRoom)

    PlayerRole PlayerBoardSide = PlayerRole::Self;
    ::GameZoneType GameZoneType = ::GameZoneType();
};

struct HasItemEquipped final : CardTest {
    CARD_TEST(HasItemEquipped)
    NESTED_ENUM(Requirement, int32_t, HasEquipment, NoEquipment);

    Requirement EquipState = Requirement::HasEquipment;

private:
    // NoEquipment gives true and HasEquipment gives false. A value added to Requirement would fall
    // on the false side until it is handled here.
    bool WithoutSubject() const override { return EquipState == Requirement::NoEquipment; }
};

struct HasItemSubtypeEquipped final : CardTest {
    CARD_TEST(HasItemSubtypeEquipped)

    CardSubtype ItemSubtype = CardSubtype::Creature;
    IsOrNot Check = IsOrNot::Is;
};

struct HasThreeItems final : CardTest {
    CARD_TEST(HasThreeItems)
};

struct IsEquipped final : CardTest {
    CARD_TEST(IsEquipped)

    IsOrNot Check = IsOrNot::Is;
};

struct IsEquippedToRole final : CardTest {
    CARD_TEST(IsEquippedToRole)

    CardRole Wielder = CardRole::Self;
    IsOrNot Check = IsOrNot::Is;
};

struct IsEquippedWith final : CardTest {
    CARD_TEST(IsEquippedWith)

    CardRole Item = CardRole::Self;
    IsOrNot Check = IsOrNot::Is;
};

struct SharesCreatureTypeWithWielder final : CardTest {
    CARD_TEST(SharesCreatureTypeWithWielder)

    DoesOrNot Check = DoesOrNot::Does;
    CardRole Item = CardRole::Self;

private:
    // Reads nothing but Check: DoesNot gives true, and the default Does gives false.
    bool WithoutSubject() const override { return Check == DoesOrNot::DoesNot; }
};

struct CardRoleType final : CardTest {
    CARD_TEST(CardRoleType)

    IsOrNot Check = IsOrNot::Is;
    CardRole Role = CardRole::Self;
};

struct HasSameName final : CardTest {
    CARD_TEST(HasSameName)

    IsOrNot Same = IsOrNot::Is;
    CardRole OtherCard = CardRole::Self;
};

// IsOnRemains in CardStateTests.cpp finds this type with a dynamic_cast and reads neither Check
// nor Role. Selecting the discard copy through another type would hide such effects from it.
struct IsDiscardCopy final : CardTest {
    CARD_TEST(IsDiscardCopy)

    IsOrNot Check = IsOrNot::Is;
    CardRole Role = CardRole::Self;
};

// LinkType is value-initialised and LinkRole starts as Target, so content that means another kind
// of link or its other end has to set them.
struct LinkedTo final : CardTest {
    CARD_TEST(LinkedTo)

    IsOrNot Check = IsOrNot::Is;
    CardRole LinkedToRole = CardRole::Self;
    ::LinkType LinkType = ::LinkType();
    LinkedCard::LinkRole LinkRole = LinkedCard::LinkRole::Target;
};

struct Relationship final : CardTest {
    CARD_TEST(Relationship)
    NESTED_ENUM(RelationshipType, int32_t, Enemies, Friends);

    CardRole OtherCard = CardRole::Self;
    RelationshipType Are = RelationshipType::Enemies;
};

struct SharesAttributeType final : CardTest {
    CARD_TEST(SharesAttributeType)

    DoesOrNot Check = DoesOrNot::Does;
    CardRole OtherCard = CardRole::Self;

private:
    // Has to follow Check: the negative form gives true, the positive one false.
    bool WithoutSubject() const override { return Check == DoesOrNot::DoesNot; }
};

struct SharesCreatureType final : CardTest {
    CARD_TEST(SharesCreatureType)

    DoesOrNot Check = DoesOrNot::Does;
    CardRole OtherCard = CardRole::Self;

private:
    // Same rule as in SharesAttributeType, so a change to one polarity rule should be weighed for
    // both.
    bool WithoutSubject() const override { return Check == DoesOrNot::DoesNot; }
};

}  // namespace CardConditionals
