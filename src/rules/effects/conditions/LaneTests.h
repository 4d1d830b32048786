#pragma once

#include "config/cards/CardSubtype.h"
#include "rules/effects/conditions/TestArguments.h"
#include "rules/moves/InsertPosition.h"

namespace LaneConditionals {

// Tests that count the cards of a lane count those of both players.

struct CardCountInLane final : ILaneConditionalExpression {
    LANE_TEST(CardCountInLane)

    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
    std::vector<Ptr<ICardConditionalExpression>> CardSelectors;
};

// An enemy of the card has a gate in another lane than this one. Without a card it is true for every lane.
struct CityGatesCheck final : ILaneConditionalExpression {
    LANE_TEST(CityGatesCheck)

    ::CardRole CardRole = ::CardRole::Self;

    static bool StaticEvaluate(const ServerCard& card, const ServerCardCatalog& cardCatalog, int32_t toLaneIndex);
};

struct FullLane final : ILaneConditionalExpression {
    LANE_TEST(FullLane)

    IsOrNot Check = IsOrNot::Is;
    bool IgnoreDuringBetrayPrep = false;
};

struct LaneIndex final : ILaneConditionalExpression {
    LANE_TEST(LaneIndex)

    LaneIndexEnum Lane = LaneIndexEnum::Left;
};

struct LaneOwner final : ILaneConditionalExpression {
    LANE_TEST(LaneOwner)
    NESTED_ENUM(RelationshipType, int32_t, Enemies, Friends);

    RelationshipType OwnedBy = RelationshipType::Enemies;
    ::PlayerRole PlayerRole = ::PlayerRole::Self;
};

struct LaneTypeCount final : ILaneConditionalExpression {
    LANE_TEST(LaneTypeCount)

    std::vector<CardLaneType> LaneTypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
};

struct RelativeCardCountInLane final : ILaneConditionalExpression {
    LANE_TEST(RelativeCardCountInLane)

    std::vector<Ptr<ICardConditionalExpression>> FirstSelectors;
    ComparisonType Is = ComparisonType::LessThan;
    std::vector<Ptr<ICardConditionalExpression>> SecondSelectors;
};

}  // namespace LaneConditionals

namespace LaneCardConditionals {

struct CardInLane final : ILaneCardConditionalExpression {
    DESCRIBED(CardInLane, ILaneCardConditionalExpression)

    IsOrNot Condition = IsOrNot::Is;
    ::CardRole CardRole = ::CardRole::Self;
    // Takes the card's last lane on the board, and any lane of the type.
    bool UseBoardLaneIndex = false;
    // Takes the lane that the card was summoned to.
    bool UseSummonLaneIndex = false;
    // With `UseBoardLaneIndex`: leaves out the other lane of the type.
    bool IsSameLane = false;

    bool Evaluate(CardLaneType lhs, int32_t lhsLaneIndex, const CardConditionalArguments& arguments) const override;
};

}  // namespace LaneCardConditionals
