#pragma once

#include <cstdint>

#include "base/Fields.h"
#include "config/match/CardLaneType.h"

struct Card;
struct CardConditionalArguments;
struct LaneConditionalArguments;
struct LaneIdentifier;
struct PlayerConditionalArguments;
struct PlayerConditionalLog;
struct TriggerConditionalArguments;
class PlayerState;
class ServerCard;

// Tests that content names by class, one family for each kind of subject. The rules of a match bring the members. A
// member keeps nothing between evaluations, and its subject may be none.

struct ICardConditionalExpression : Record {
    DESCRIBED(ICardConditionalExpression, Record)
    virtual bool Evaluate(ServerCard* lhs, const CardConditionalArguments& arguments,
                          const PlayerConditionalArguments& playerArguments,
                          const TriggerConditionalArguments& triggerArguments) const = 0;
};

struct IPlayerConditionalExpression : Record {
    DESCRIBED(IPlayerConditionalExpression, Record)
    virtual bool Evaluate(PlayerState* lhs, const PlayerConditionalArguments& arguments,
                          const CardConditionalArguments& cardArguments,
                          const TriggerConditionalArguments& triggerArguments, PlayerConditionalLog& log) const = 0;
    // Tells the players of the match how the test went.
    virtual void ReportResult(PlayerConditionalLog& log, bool result) const = 0;
};

struct ILaneConditionalExpression : Record {
    DESCRIBED(ILaneConditionalExpression, Record)
    virtual bool Evaluate(const LaneIdentifier& lhs, const LaneConditionalArguments& arguments,
                          const CardConditionalArguments& cardArguments,
                          const PlayerConditionalArguments& playerArguments) const = 0;
};

struct ILaneCardConditionalExpression : Record {
    DESCRIBED(ILaneCardConditionalExpression, Record)
    virtual bool Evaluate(CardLaneType lhs, int32_t lhsLaneIndex, const CardConditionalArguments& arguments) const = 0;
};

struct ICollectionConditionalExpression : Record {
    DESCRIBED(ICollectionConditionalExpression, Record)
    virtual bool Evaluate(const Card* lhs, const CardConditionalArguments& arguments,
                          const PlayerConditionalArguments& playerArguments,
                          const TriggerConditionalArguments& triggerArguments) const = 0;
};

struct ITriggerConditionalExpression : Record {
    DESCRIBED(ITriggerConditionalExpression, Record)
    virtual bool Evaluate(const TriggerConditionalArguments& arguments) const = 0;
};

// What a decision points at.
ENUM(DecisionType, int32_t, Card, Lane, LaneLeftOrRight);

// Which cards or lanes a player may choose for an effect.
struct DecisionConditionalExpression {
    DESCRIBED(DecisionConditionalExpression)

    ::DecisionType DecisionType = DecisionType::Card;
    std::vector<Ptr<ICardConditionalExpression>> CardConditionalExpressions;
    std::vector<Ptr<ILaneConditionalExpression>> LaneConditionalExpressions;
};
