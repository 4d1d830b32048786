#pragma once

#include "config/cards/Mechanics.h"
#include "config/effects/HuntData.h"
#include "config/modes/Quest.h"
#include "rules/effects/ActionArguments.h"

namespace CardActions {

struct IncrementQuestProgress : ICardAction {
    DESCRIBED(IncrementQuestProgress, ICardAction)

    QuestGoalType QuestType = QuestGoalType::AttackCount;
    ActionValueData IncrementAmount{1};
    bool UseQuestTargetSelector = false;
    std::vector<Ptr<ICardConditionalExpression>> QuestTargetSelector;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Lets each hunter take every step whose requirements hold.
struct CheckTreasureHunt : ICardAction {
    DESCRIBED(CheckTreasureHunt, ICardAction)

    TreasureHuntType Type = TreasureHuntType::None;
    std::vector<::HuntData> HuntData;

    CardFxAction GetFxActionType() const override { return CardFxAction::TreasureHunt; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Draws a card that would bring the hunt forward.
struct ProgressRandomTreasureHunt : ICardAction {
    DESCRIBED(ProgressRandomTreasureHunt, ICardAction)

    bool DrawFromDeckFailureCase = true;
    bool EligibleForCartographerTitle = true;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

}  // namespace CardActions
