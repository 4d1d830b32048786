#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/EffectTriggerType.h"
#include "config/match/GameZone.h"
#include "rules/effects/ConditionalValueData.h"
#include "rules/effects/conditions/TestArguments.h"

struct EffectGroup;

// Tests of what a card is, has and did.
namespace CardConditionals {

struct ActionCountThisTurn final : CardTest {
    CARD_TEST(ActionCountThisTurn)

    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

struct AttributeValue final : CardTest {
    CARD_TEST(AttributeValue)

    AttributeType AttributeName = AttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;
    bool UseWielderAsSource = false;
};

// The level that the player has reached with this card.
struct CheckActionLevel final : CardTest {
    CARD_TEST(CheckActionLevel)

    // Stored by content and never read.
    IsOrNot Check = IsOrNot::Is;
    ComparisonType Is = ComparisonType::LessThan;
    PlayerRole Owner = PlayerRole::Self;
    int32_t Value = 2;
};

struct CurrentHealthValue final : CardTest {
    CARD_TEST(CurrentHealthValue)

    ComparisonType Current_Health = ComparisonType::LessThan;
    ConditionalValueData HealthValue;
};

struct Damaged final : CardTest {
    CARD_TEST(Damaged)

    IsOrNot Check = IsOrNot::Is;
};

// `DidNot` looks at the whole match.
struct EnteredDiscardThisTurn final : CardTest {
    CARD_TEST(EnteredDiscardThisTurn)

    DidOrNot Check = DidOrNot::Did;
};

// The card has a creature type that the acting card remembers.
struct ManyKinChampionMatch final : CardTest {
    CARD_TEST(ManyKinChampionMatch)
};

struct HasAllStandardKeywords final : CardTest {
    CARD_TEST(HasAllStandardKeywords)

    // Unlike other tests, asks for the absence unless content says otherwise.
    HasOrNot Check = HasOrNot::HasNot;
};

struct HasStandardKeyword final : CardTest {
    CARD_TEST(HasStandardKeyword)

    HasOrNot Check = HasOrNot::Has;
};

struct HasTreasureHunt final : CardTest {
    CARD_TEST(HasTreasureHunt)
    NESTED_ENUM(Requirement, int32_t, IsHunter, IsNotHunter);

    Requirement Check = Requirement::IsHunter;
    bool RequireActiveHunt = false;
    bool UseWielderAsHunter = true;
};

struct HasTriggerType final : CardTest {
    CARD_TEST(HasTriggerType)

    EffectTriggerType TriggerType = EffectTriggerType::LastGaspTrigger;
    bool ExcludeSelfGrantedEffects = false;
    // Effects on what the card leaves in the discard pile come to nothing as long as it lives.
    bool ExcludeEffectsOnRemains = false;

    // Whether the group runs effects of that type at once.
    static bool HasDirectTrigger(const EffectGroup& group, EffectTriggerType triggerType);
};

struct IsDamageAction final : CardTest {
    CARD_TEST(IsDamageAction)

    IsOrNot Check = IsOrNot::Is;

    static bool StaticExecute(const Card& baseCard, IsOrNot check);
};

struct IsDying final : CardTest {
    CARD_TEST(IsDying)

    IsOrNot Dying = IsOrNot::Is;
};

struct IsFrozen final : CardTest {
    CARD_TEST(IsFrozen)

    IsOrNot Check = IsOrNot::Is;
    bool IsPermanent = false;
};

struct IsLegendary final : CardTest {
    CARD_TEST(IsLegendary)

    IsOrNot Check = IsOrNot::Is;
};

struct IsRevealed final : CardTest {
    CARD_TEST(IsRevealed)

    IsOrNot Revealed = IsOrNot::Is;
};

struct IsUnique final : CardTest {
    CARD_TEST(IsUnique)

    IsOrNot Check = IsOrNot::Is;
};

struct MatchesCardResource final : CardTest {
    CARD_TEST(MatchesCardResource)

    IsOrNot Check = IsOrNot::Is;
    SimpleCardReference SpecificMatch;
};

struct MayAttack final : CardTest {
    CARD_TEST(MayAttack)

    // Stored by content and never read.
    bool RespectAttackRequirements = false;
    bool RespectCannotAttackAttribute = false;
};

struct NumTimesAbilityUsed final : CardTest {
    CARD_TEST(NumTimesAbilityUsed)

    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;
};

struct PreviousZone final : CardTest {
    CARD_TEST(PreviousZone)
    NESTED_ENUM(Requirement, int32_t, WasIn, WasNotIn);

    Requirement Check = Requirement::WasIn;
    GameZoneTypeMask ZoneTypeMask;
};

struct RareAttributeValue final : CardTest {
    CARD_TEST(RareAttributeValue)

    RareAttributeType AttributeName = RareAttributeType::None;
    ComparisonType Is = ComparisonType::LessThan;
    ConditionalValueData Value;
};

struct Silenced final : CardTest {
    CARD_TEST(Silenced)

    IsOrNot Check = IsOrNot::Is;
};

struct StartedInCurrentOwnersDeck final : CardTest {
    CARD_TEST(StartedInCurrentOwnersDeck)

    DidOrNot Check = DidOrNot::Did;
};

struct Subtype final : CardTest {
    CARD_TEST(Subtype)

    IsOrNot Check = IsOrNot::Is;
    CardSubtype SubtypeName = CardSubtype::Creature;
    // Both halves of a double card must agree.
    bool TestSubtypesOfDouble = false;
};

struct SubtypeCount final : CardTest {
    CARD_TEST(SubtypeCount)

    std::vector<CardSubtype> Subtypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

// `WasNot` looks at the whole match.
struct SummonedThisTurn final : CardTest {
    CARD_TEST(SummonedThisTurn)

    WasOrNot Check = WasOrNot::Was;
};

struct TurnsInZone final : CardTest {
    CARD_TEST(TurnsInZone)

    ComparisonType TurnComparison = ComparisonType::LessThan;
    int32_t Value = 0;
};

struct Weakened final : CardTest {
    CARD_TEST(Weakened)

    IsOrNot Check = IsOrNot::Is;
};

struct Zone final : CardTest {
    CARD_TEST(Zone)

    IsInOrNot Check = IsInOrNot::IsIn;
    GameZoneTypeMask ZoneTypeMask;
};

}  // namespace CardConditionals
