/*
 * Builds the requirement types from a few templates and lists. Each template holds a test, finds
 * the subject that the test is about, and passes it on to the test's `Evaluate` with the other
 * arguments. The lists are macros that apply a given `X` to rows of a requirement and its test.
 * `DECLARE_REQUIREMENT` turns the rows into structs, in one namespace for each kind of subject,
 * and `NamedRequirements.cpp` expands the same lists to describe them. A new requirement of a
 * listed kind thus takes one row and a test of that name.
 */
#pragma once

#include "config/effects/Requirements.h"
#include "rules/effects/conditions/CardRelationTests.h"
#include "rules/effects/conditions/CardStateTests.h"
#include "rules/effects/conditions/LaneTests.h"
#include "rules/effects/conditions/PlayerTests.h"
#include "rules/effects/conditions/TriggerTests.h"

// Content writes a condition as a requirement: a test and the role of its subject, under a name of its own. Each row
// below names a requirement and its test.

template <class T>
struct GenericCardRequirement : ICardRequirement {
    // Held by value, so the reference that `GetConditionalExpression` returns lives as long as the
    // requirement.
    T Conditional;

    bool IsRequirementMet(const CardConditionalArguments& arguments, const PlayerConditionalArguments& playerArguments,
                          const TriggerConditionalArguments& triggerArguments) const override {
        // The lookup may find no card. The null is passed on unchecked, so each test decides what
        // an absent card means.
        return Conditional.Evaluate(arguments.GetEventRoleCard(_lhsCard), arguments, playerArguments, triggerArguments);
    }
    CardRole LhsCard() const override { return _lhsCard; }
    // Narrows the return type of the interface: `T` has to derive from the type that
    // `ICardRequirement` returns here, and whoever holds the concrete requirement gets the
    // concrete test.
    const T& GetConditionalExpression() const override { return Conditional; }

protected:
    // A requirement that sets no role tests the card whose effect is being tested or run.
    CardRole _lhsCard = CardRole::Self;
};

// Reports how the test went, also when it failed.
template <class T>
struct GenericPlayerRequirement : IPlayerRequirement {
    T Conditional;

    // The log is changed along the way, so requirements that are checked with the same log share
    // what it has gathered.
    bool IsRequirementMet(PlayerConditionalLog& log, const PlayerConditionalArguments& arguments,
                          const CardConditionalArguments& cardArguments,
                          const TriggerConditionalArguments& triggerArguments) const override {
        // The test gets the log as well and can note what it found, so the report has to come
        // after it. Returning straight from `Evaluate` would leave the report out.
        bool result = Conditional.Evaluate(arguments.GetEventRolePlayerState(_lhsPlayer), arguments, cardArguments,
                                           triggerArguments, log);
        Conditional.ReportResult(log, result);
        return result;
    }
    PlayerRole LhsPlayer() const override { return _lhsPlayer; }
    const T& GetConditionalExpression() const override { return Conditional; }

protected:
    PlayerRole _lhsPlayer = PlayerRole::Self;
};

// Works like the card requirement, with a lane as the subject. A role without a lane gives the
// invalid identifier, which the test receives as it is.
template <class T>
struct GenericLaneRequirement : ILaneRequirement {
    T Conditional;

    bool IsRequirementMet(const LaneConditionalArguments& arguments, const CardConditionalArguments& cardArguments,
                          const PlayerConditionalArguments& playerArguments) const override {
        // The lane arguments come first here, ahead of those for cards and players, and there are
        // no trigger arguments, so a lane test can't depend on the event.
        return Conditional.Evaluate(arguments.GetEventRoleLaneState(_lhsLane), arguments, cardArguments,
                                    playerArguments);
    }
    LaneRole LhsLane() const override { return _lhsLane; }
    const T& GetConditionalExpression() const override { return Conditional; }

protected:
    LaneRole _lhsLane = LaneRole::Self;
};

// The role takes no part in the test.
template <class T>
struct GenericTriggerRequirement : ITriggerRequirement {
    T Conditional;

    bool IsRequirementMet(const TriggerConditionalArguments& arguments) const override {
        // The trigger arguments are themselves the subject, so there is nothing to look up.
        return Conditional.Evaluate(arguments);
    }
    // The interface asks for a role, so one is stored and described as for a card requirement, but
    // changing it doesn't change the result.
    CardRole LhsCard() const override { return _lhsCard; }
    const T& GetConditionalExpression() const override { return Conditional; }

protected:
    CardRole _lhsCard = CardRole::Self;
};

// Has no role. Its subject is a lane given by type and index, and both go to the test as they
// stand, unchecked.
template <class T>
struct GenericLaneCardRequirement : ILaneCardRequirement {
    T Conditional;
    // Public, because unlike the type it has no accessor here.
    int32_t LhsLaneIndex = 0;

    bool IsRequirementMet(const CardConditionalArguments& arguments) const override {
        return Conditional.Evaluate(_lhsLaneType, LhsLaneIndex, arguments);
    }
    CardLaneType LhsLaneType() const override { return _lhsLaneType; }
    const T& GetConditionalExpression() const override { return Conditional; }

protected:
    CardLaneType _lhsLaneType = CardLaneType::None;
};

// clang-format off
#define CARD_REQUIREMENTS(X) \
    X(EventRoleRequirement, CardRoleType) \
    X(RelationshipRequirement, Relationship) \
    X(SubtypeRequirement, Subtype) \
    X(ZoneRequirement, Zone) \
    X(AttributeValue, AttributeValue) \
    X(RareAttributeValue, RareAttributeValue) \
    X(CurrentHealthValue, CurrentHealthValue) \
    X(IsDyingRequirement, IsDying) \
    X(LaneTypeRequirement, InLaneType) \
    X(LaneTypeCountRequirement, InLaneTypeCount) \
    X(SameLaneRequirement, InSameLane) \
    X(LaneRequirement, InLane) \
    X(SameZoneTypeRequirement, SameZoneType) \
    X(CardPositionRequirement, CardPosition) \
    X(ItemRequirement, HasItemEquipped) \
    X(ThreeItemRequirement, HasThreeItems) \
    X(CardsInLaneRequirement, CardsInLaneComparison) \
    X(HasTriggerTypeRequirement, HasTriggerType) \
    X(NumTimesAbilityUsedRequirement, NumTimesAbilityUsed) \
    X(HasSameNameRequirement, HasSameName) \
    X(LaneHasOpenCreatureSpotRequirement, LaneHasOpenCreatureSpot) \
    X(IsUniqueRequirement, IsUnique) \
    X(IsLegendaryRequirement, IsLegendary) \
    X(IsEquippedWithRequirement, IsEquippedWith) \
    X(IsEquippedRequirement, IsEquipped) \
    X(MayAttackRequirement, MayAttack) \
    X(DamagedRequirement, Damaged) \
    X(WeakenedRequirement, Weakened) \
    X(SilencedRequirement, Silenced) \
    X(AloneInLaneRequirement, AloneInLane) \
    X(LinkedToRequirment, LinkedTo) \
    X(SubtypeCountRequirement, SubtypeCount) \
    X(HasTreasureHuntRequirement, HasTreasureHunt) \
    X(HasItemSubtypeEquippedRequirement, HasItemSubtypeEquipped) \
    X(HasStandardKeywordRequirement, HasStandardKeyword) \
    X(HasAllStandardKeywordsRequirement, HasAllStandardKeywords) \
    X(TurnsInZoneRequirement, TurnsInZone) \
    X(MatchesCardRequirement, MatchesCardResource) \
    X(IsDamageActionRequirement, IsDamageAction) \
    X(CheckActionLevelRequirement, CheckActionLevel) \
    X(ActionCountThisTurnRequirement, ActionCountThisTurn) \
    X(ZoneHasRoomRequirement, ZoneHasRoom) \
    X(ZoneTypeHasRoomRequirement, ZoneTypeHasRoom) \
    X(IsDiscardCopyRequirement, IsDiscardCopy) \
    X(PreviousZoneRequirement, PreviousZone) \
    X(StartedInCurrentOwnersDeckRequirement, StartedInCurrentOwnersDeck) \
    X(EnteredDiscardThisTurnRequirement, EnteredDiscardThisTurn) \
    X(SummonedThisTurnRequirement, SummonedThisTurn) \
    X(IsRevealedRequirement, IsRevealed)

// The tests come from `PlayerConditionals`, so `AttributeValue` in this list is a different type
// from the one in the list for cards. The row `X(HasCreaturesRequirement, HasCreatures)` becomes a
// struct `HasCreaturesRequirement` that derives from
// `GenericPlayerRequirement<PlayerConditionals::HasCreatures>`.
#define PLAYER_REQUIREMENTS(X) \
    X(PlayerEventRoleRequirement, PlayerRoleType) \
    X(PlayerCountOfSubtypeInZonetypeRequirement, CountOfSubtypeInZonetype) \
    X(PlayerCountOfCardsInZonetypeRequirement, CountOfCardsInZone) \
    X(PlayerAttributeValueRequirement, AttributeValue) \
    X(PlayerRareAttributeValueRequirement, RareAttributeValue) \
    X(PlayerAttributeComparisonRequirement, AttributeComparison) \
    X(PlayerHealthComparisonRequirement, HealthComparison) \
    X(PlayerCurrentTurnRequirement, PlayerCurrentTurn) \
    X(PlayerTopCardSubtypeInZoneRequirement, TopCardSubtypeInZone) \
    X(PlayerNumCardsInHandRequirement, NumHandCardsComparison) \
    X(HasCreaturesRequirement, HasCreatures) \
    X(PlayerHasOpenCreatureSpot, HasOpenCreatureSpot) \
    X(PlayerIsHuman, IsHumanPlayer) \
    X(PlayerCompletedChapterEvent, CompletedChapterEvent) \
    X(PlayerCountOfCardsRequirement, CountOfCards) \
    X(PlayerCountOfJournalEventsRequirement, CountOfJournalEvents) \
    X(PlayerCanFireSweepRequirement, CanFireSweep) \
    X(PlayerIsMulliganDoneRequirement, IsMulliganDone) \
    X(PlayerHasCreatureInLanesRequirement, HasCreatureInBothLanes) \
    X(PlayerHasCreatureLanesRequirement, HasCreatureLanes) \
    X(PlayerFullHandRequirement, IsHandFull) \
    X(PlayerStartingDeckAttributeCountRequirement, StartingDeckAttributeTypeCount) \
    X(PlayerWaxWaneRequirement, WaxWaneCheck) \
    X(PlayerNumOpenCreatureSpotsRequirement, NumOpenCreatureSpots) \
    X(OpenTheGatesRequirement, OpenTheGatesCheck)

// `LaneTypeRequirement` is also the name of a card requirement, with another test. The namespaces
// keep the two apart, so code outside them has to say which one it means.
#define LANE_REQUIREMENTS(X) \
    X(LaneCardCountRequirement, CardCountInLane) \
    X(LaneFullRequirement, FullLane) \
    X(LaneOwnerRequirement, LaneOwner) \
    X(LaneIndexRequirement, LaneIndex) \
    X(RelativeCardCountRequirement, RelativeCardCountInLane) \
    X(CityGatesRequirement, CityGatesCheck) \
    X(LaneTypeRequirement, LaneTypeCount)

// A requirement may have the same name as its test, because the declaring macro looks the test up
// in `TriggerConditionals` while the struct goes into `TriggerRequirements`.
#define TRIGGER_REQUIREMENTS(X) \
    X(TriggerValue, TriggerValue) \
    X(TriggerHuntValue, TriggerHuntValue) \
    X(TriggerAttribute, TriggerAttribute) \
    X(TriggerAttributeIsKeyword, TriggerAttributeIsKeyword)
// clang-format on

#define DECLARE_REQUIREMENT(name, test)                                  \
    struct name final : GenericCardRequirement<CardConditionals::test> { \
        DESCRIBED(name, ICardRequirement)                                \
    };
namespace CardRequirements {
// Expanded inside the namespace, so each row lands there. The macro is undefined right afterwards,
// which lets the next kind define it anew with its own base.
CARD_REQUIREMENTS(DECLARE_REQUIREMENT)
}
#undef DECLARE_REQUIREMENT

// Differs from the macro for cards in three places that have to agree: the template, the namespace
// of the tests and the interface named to `DESCRIBED`.
#define DECLARE_REQUIREMENT(name, test)                                      \
    struct name final : GenericPlayerRequirement<PlayerConditionals::test> { \
        DESCRIBED(name, IPlayerRequirement)                                  \
    };
namespace PlayerRequirements {
PLAYER_REQUIREMENTS(DECLARE_REQUIREMENT)
}
#undef DECLARE_REQUIREMENT

#define DECLARE_REQUIREMENT(name, test)                                  \
    struct name final : GenericLaneRequirement<LaneConditionals::test> { \
        DESCRIBED(name, ILaneRequirement)                                \
    };
namespace LaneRequirements {
LANE_REQUIREMENTS(DECLARE_REQUIREMENT)
}
#undef DECLARE_REQUIREMENT

#define DECLARE_REQUIREMENT(name, test)                                        \
    struct name final : GenericTriggerRequirement<TriggerConditionals::test> { \
        DESCRIBED(name, ITriggerRequirement)                                   \
    };
namespace TriggerRequirements {
TRIGGER_REQUIREMENTS(DECLARE_REQUIREMENT)
}
#undef DECLARE_REQUIREMENT

namespace LaneCardRequirements {
// The one requirement of its kind, written out without a list. Its description in
// `NamedRequirements.cpp` is written out too, so the two have to be changed together.
struct CardInLaneRequirement final : GenericLaneCardRequirement<LaneCardConditionals::CardInLane> {
    DESCRIBED(CardInLaneRequirement, ILaneCardRequirement)
};
}  // namespace LaneCardRequirements
