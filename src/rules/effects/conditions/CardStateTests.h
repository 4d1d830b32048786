#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/EffectTriggerType.h"
#include "config/match/GameZone.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

// Tests of what a card is, has and did.
namespace CardConditionals {

struct ActionCountThisTurn final : CardTest {
    DESCRIBED(ActionCountThisTurn, CardTest)

    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct AttributeValue final : CardTest {
    DESCRIBED(AttributeValue, CardTest)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;
    bool UseWielderAsSource = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

// The level that the player has reached with this card.
struct CheckActionLevel final : CardTest {
    DESCRIBED(CheckActionLevel, CardTest)

    // Stored by content and never read.
    IsOrNot Check = IsOrNot::Is;
    ComparisonType Is = ComparisonType::LessThan;
    PlayerRole Owner = PlayerRole::Self;
    int32_t Value = 2;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct CurrentHealthValue final : CardTest {
    DESCRIBED(CurrentHealthValue, CardTest)

    ComparisonType Current_Health = ComparisonType::LessThan;
    ConditionalValueData HealthValue;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct Damaged final : CardTest {
    DESCRIBED(Damaged, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

// `DidNot` looks at the whole match.
struct EnteredDiscardThisTurn final : CardTest {
    DESCRIBED(EnteredDiscardThisTurn, CardTest)

    DidOrNot Check = DidOrNot::Did;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

// The card has a creature type that the acting card remembers.
struct ManyKinChampionMatch final : CardTest {
    DESCRIBED(ManyKinChampionMatch, CardTest)

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasAllStandardKeywords final : CardTest {
    DESCRIBED(HasAllStandardKeywords, CardTest)

    HasOrNot Check = HasOrNot::HasNot;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasStandardKeyword final : CardTest {
    DESCRIBED(HasStandardKeyword, CardTest)

    HasOrNot Check = HasOrNot::Has;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasTreasureHunt final : CardTest {
    DESCRIBED(HasTreasureHunt, CardTest)
    NESTED_ENUM(Requirement, int32_t, IsHunter, IsNotHunter);

    Requirement Check = Requirement::IsHunter;
    bool RequireActiveHunt = false;
    bool UseWielderAsHunter = true;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct HasTriggerType final : CardTest {
    DESCRIBED(HasTriggerType, CardTest)

    EffectTriggerType TriggerType = EffectTriggerType::LastGaspTrigger;
    bool ExcludeSelfGrantedEffects = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsDamageAction final : CardTest {
    DESCRIBED(IsDamageAction, CardTest)

    IsOrNot Check = IsOrNot::Is;

    static bool StaticExecute(const Card& baseCard, IsOrNot check);

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsDying final : CardTest {
    DESCRIBED(IsDying, CardTest)

    IsOrNot Dying = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsFrozen final : CardTest {
    DESCRIBED(IsFrozen, CardTest)

    IsOrNot Check = IsOrNot::Is;
    bool IsPermanent = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsLegendary final : CardTest {
    DESCRIBED(IsLegendary, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsRevealed final : CardTest {
    DESCRIBED(IsRevealed, CardTest)

    IsOrNot Revealed = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct IsUnique final : CardTest {
    DESCRIBED(IsUnique, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct MatchesCardResource final : CardTest {
    DESCRIBED(MatchesCardResource, CardTest)

    IsOrNot Check = IsOrNot::Is;
    SimpleCardReference SpecificMatch;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct MayAttack final : CardTest {
    DESCRIBED(MayAttack, CardTest)

    // Stored by content and never read.
    bool RespectAttackRequirements = false;
    bool RespectCannotAttackAttribute = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct NumTimesAbilityUsed final : CardTest {
    DESCRIBED(NumTimesAbilityUsed, CardTest)

    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct PreviousZone final : CardTest {
    DESCRIBED(PreviousZone, CardTest)
    NESTED_ENUM(Requirement, int32_t, WasIn, WasNotIn);

    Requirement Check = Requirement::WasIn;
    GameZoneTypeMask ZoneTypeMask;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct RareAttributeValue final : CardTest {
    DESCRIBED(RareAttributeValue, CardTest)

    RareAttributeType AttributeName = RareAttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct Silenced final : CardTest {
    DESCRIBED(Silenced, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct StartedInCurrentOwnersDeck final : CardTest {
    DESCRIBED(StartedInCurrentOwnersDeck, CardTest)

    DidOrNot Check = DidOrNot::Did;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct Subtype final : CardTest {
    DESCRIBED(Subtype, CardTest)

    IsOrNot Check = IsOrNot::Is;
    CardSubtype SubtypeName = CardSubtype::Creature;
    // Both halves of a double card must agree.
    bool TestSubtypesOfDouble = false;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct SubtypeCount final : CardTest {
    DESCRIBED(SubtypeCount, CardTest)

    std::vector<CardSubtype> Subtypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

// `WasNot` looks at the whole match.
struct SummonedThisTurn final : CardTest {
    DESCRIBED(SummonedThisTurn, CardTest)

    WasOrNot Check = WasOrNot::Was;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct TurnsInZone final : CardTest {
    DESCRIBED(TurnsInZone, CardTest)

    ComparisonType TurnComparison = ComparisonType::LessThan;
    int32_t Value = 0;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct Weakened final : CardTest {
    DESCRIBED(Weakened, CardTest)

    IsOrNot Check = IsOrNot::Is;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

struct Zone final : CardTest {
    DESCRIBED(Zone, CardTest)

    IsInOrNot Check = IsInOrNot::IsIn;
    GameZoneTypeMask ZoneTypeMask;

private:
    bool Test(const ServerCard& lhs, const TestArguments& arguments) const override;
};

}  // namespace CardConditionals
