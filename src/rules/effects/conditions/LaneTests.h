#pragma once

#include "config/cards/CardSubtype.h"
#include "rules/effects/conditions/TestArguments.h"
#include "rules/moves/InsertPosition.h"

namespace LaneConditionals {

// A lane holds the cards of both players there.

struct CardCountInLane final : ILaneConditionalExpression {
    DESCRIBED(CardCountInLane, ILaneConditionalExpression)

    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;
    std::vector<Ptr<ICardConditionalExpression>> CardSelectors;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
};

// An enemy gate keeps the card out of the lane. Without a card nothing does.
struct CityGatesCheck final : ILaneConditionalExpression {
    DESCRIBED(CityGatesCheck, ILaneConditionalExpression)

    ::CardRole CardRole = ::CardRole::Self;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
    static bool StaticEvaluate(const ServerCard& card, const ServerCardCatalog& cardCatalog, int32_t toLaneIndex);
};

struct FullLane final : ILaneConditionalExpression {
    DESCRIBED(FullLane, ILaneConditionalExpression)

    IsOrNot Check = IsOrNot::Is;
    bool IgnoreDuringBetrayPrep = false;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
};

struct LaneIndex final : ILaneConditionalExpression {
    DESCRIBED(LaneIndex, ILaneConditionalExpression)

    LaneIndexEnum Lane = LaneIndexEnum::Left;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
};

struct LaneOwner final : ILaneConditionalExpression {
    DESCRIBED(LaneOwner, ILaneConditionalExpression)
    NESTED_ENUM(RelationshipType, int32_t, Enemies, Friends);

    RelationshipType OwnedBy = RelationshipType::Enemies;
    ::PlayerRole PlayerRole = ::PlayerRole::Self;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
};

struct LaneTypeCount final : ILaneConditionalExpression {
    DESCRIBED(LaneTypeCount, ILaneConditionalExpression)

    std::vector<CardLaneType> LaneTypes;
    ComparisonType Is = ComparisonType::LessThan;
    int32_t Value = 0;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
};

struct RelativeCardCountInLane final : ILaneConditionalExpression {
    DESCRIBED(RelativeCardCountInLane, ILaneConditionalExpression)

    std::vector<Ptr<ICardConditionalExpression>> FirstSelectors;
    ComparisonType Is = ComparisonType::LessThan;
    std::vector<Ptr<ICardConditionalExpression>> SecondSelectors;

    bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                  const CardConditionalArguments& cardArguments,
                  const PlayerConditionalArguments& playerArguments) const override;
};

}  // namespace LaneConditionals

namespace LaneCardConditionals {

struct CardInLane final : ILaneCardConditionalExpression {
    DESCRIBED(CardInLane, ILaneCardConditionalExpression)

    IsOrNot Condition = IsOrNot::Is;
    ::CardRole CardRole = ::CardRole::Self;
    // Takes the card's last lane on the board, and passes over the index of the lane that is tested.
    bool UseBoardLaneIndex = false;

    bool Evaluate(CardLaneType lhs, int32_t lhsLaneIndex, const CardConditionalArguments& arguments) const override;
};

}  // namespace LaneCardConditionals
