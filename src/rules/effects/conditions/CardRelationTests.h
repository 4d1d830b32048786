#pragma once

#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"
#include "rules/moves/InsertPosition.h"
#include "rules/state/CardRecords.h"

// Tests of where a card stands, what it carries, and what it has to do with another card.
namespace CardConditionals {

struct AloneInLane final : CardTest {
    DESCRIBED(AloneInLane, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct CardPosition final : CardTest {
    DESCRIBED(CardPosition, CardTest)

    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct CardsInLaneComparison final : CardTest {
    DESCRIBED(CardsInLaneComparison, CardTest)
    NESTED_ENUM(ComparisonStyle, int32_t, Relative, Absolute);

    OwnerRequirement Owner = OwnerRequirement::SamePlayer;
    ComparisonStyle HowToCompare = ComparisonStyle::Relative;
    ComparisonType RelativeComparison = ComparisonType::LessThan;
    int32_t AbsoluteValue = 0;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct InLane final : CardTest {
    DESCRIBED(InLane, CardTest)

    IsInOrNot Check = IsInOrNot::IsIn;
    LaneIndexEnum Lane = LaneIndexEnum::Left;
    bool IgnoreCheckIfLaneMissing = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct InLaneType final : CardTest {
    DESCRIBED(InLaneType, CardTest)

    CardLaneType LaneType = CardLaneType::None;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct InLaneTypeCount final : CardTest {
    DESCRIBED(InLaneTypeCount, CardTest)

    std::vector<CardLaneType> LaneTypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct InSameLane final : CardTest {
    DESCRIBED(InSameLane, CardTest)

    IsOrNot Same = IsOrNot::Is;
    CardRole OtherCard = CardRole::Self;
    bool UseBoardLaneIndex = false;
    bool UseItemOwner = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct InTargetedLane final : CardTest {
    DESCRIBED(InTargetedLane, CardTest)
    NESTED_ENUM(LaneRequirement, int32_t, SameLane, OtherLane, AnyLane);
    NESTED_ENUM(OwnerRequirement, int32_t, SamePlayer, OtherPlayer, AnyPlayer);

    LaneRequirement Lane = LaneRequirement::SameLane;
    OwnerRequirement Owner = OwnerRequirement::SamePlayer;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct LaneHasOpenCreatureSpot final : CardTest {
    DESCRIBED(LaneHasOpenCreatureSpot, CardTest)
    NESTED_ENUM(LaneRequirement, int32_t, Same, Other);
    NESTED_ENUM(Requirement, int32_t, HasOpen, AllFilled);

    LaneRequirement Lane = LaneRequirement::Same;
    Requirement Check = Requirement::HasOpen;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct SameZoneType final : CardTest {
    DESCRIBED(SameZoneType, CardTest)
    NESTED_ENUM(Requirement, int32_t, Same, Different);

    Requirement Check = Requirement::Same;
    CardRole OtherCard = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct ZoneHasRoom final : CardTest {
    DESCRIBED(ZoneHasRoom, CardTest)

    PlayerRole PlayerBoardSide = PlayerRole::Self;
    ::GameZoneName GameZoneName = ::GameZoneName::None;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct ZoneTypeHasRoom final : CardTest {
    DESCRIBED(ZoneTypeHasRoom, CardTest)

    PlayerRole PlayerBoardSide = PlayerRole::Self;
    ::GameZoneType GameZoneType = ::GameZoneType();

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasItemEquipped final : CardTest {
    DESCRIBED(HasItemEquipped, CardTest)
    NESTED_ENUM(Requirement, int32_t, HasEquipment, NoEquipment);

    Requirement EquipState = Requirement::HasEquipment;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
    bool WithoutSubject() const override { return EquipState == Requirement::NoEquipment; }
};

struct HasItemSubtypeEquipped final : CardTest {
    DESCRIBED(HasItemSubtypeEquipped, CardTest)

    CardSubtype ItemSubtype = CardSubtype::Creature;
    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasThreeItems final : CardTest {
    DESCRIBED(HasThreeItems, CardTest)

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsEquipped final : CardTest {
    DESCRIBED(IsEquipped, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsEquippedToRole final : CardTest {
    DESCRIBED(IsEquippedToRole, CardTest)

    CardRole Wielder = CardRole::Self;
    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsEquippedWith final : CardTest {
    DESCRIBED(IsEquippedWith, CardTest)

    CardRole Item = CardRole::Self;
    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct SharesCreatureTypeWithWielder final : CardTest {
    DESCRIBED(SharesCreatureTypeWithWielder, CardTest)

    DoesOrNot Check = DoesOrNot::Does;
    CardRole Item = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
    bool WithoutSubject() const override { return Check == DoesOrNot::DoesNot; }
};

struct CardRoleType final : CardTest {
    DESCRIBED(CardRoleType, CardTest)

    IsOrNot Check = IsOrNot::Is;
    CardRole Role = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasSameName final : CardTest {
    DESCRIBED(HasSameName, CardTest)

    IsOrNot Same = IsOrNot::Is;
    CardRole OtherCard = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsDiscardCopy final : CardTest {
    DESCRIBED(IsDiscardCopy, CardTest)

    IsOrNot Check = IsOrNot::Is;
    CardRole Role = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct LinkedTo final : CardTest {
    DESCRIBED(LinkedTo, CardTest)

    IsOrNot Check = IsOrNot::Is;
    CardRole LinkedToRole = CardRole::Self;
    ::LinkType LinkType = ::LinkType();
    LinkedCard::LinkRole LinkRole = LinkedCard::LinkRole::Target;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct Relationship final : CardTest {
    DESCRIBED(Relationship, CardTest)
    NESTED_ENUM(RelationshipType, int32_t, Enemies, Friends);

    CardRole OtherCard = CardRole::Self;
    RelationshipType Are = RelationshipType::Enemies;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct SharesAttributeType final : CardTest {
    DESCRIBED(SharesAttributeType, CardTest)

    DoesOrNot Check = DoesOrNot::Does;
    CardRole OtherCard = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
    bool WithoutSubject() const override { return Check == DoesOrNot::DoesNot; }
};

struct SharesCreatureType final : CardTest {
    DESCRIBED(SharesCreatureType, CardTest)

    DoesOrNot Check = DoesOrNot::Does;
    CardRole OtherCard = CardRole::Self;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
    bool WithoutSubject() const override { return Check == DoesOrNot::DoesNot; }
};

}  // namespace CardConditionals
