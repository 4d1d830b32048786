#pragma once

#include "config/cards/Mechanics.h"
#include "config/effects/HuntData.h"
#include "config/modes/Quest.h"
#include "rules/effects/ActionArguments.h"

namespace CardActions {

struct IncrementQuestProgress : ICardAction {
    CARD_ACTION(IncrementQuestProgress, Invalid)

    QuestGoalType QuestType = QuestGoalType::AttackCount;
    ActionValueData IncrementAmount{1};
    bool UseQuestTargetSelector = false;
    std::vector<Ptr<ICardConditionalExpression>> QuestTargetSelector;
};

// Lets each hunter take every step whose requirements hold.
struct CheckTreasureHunt : ICardAction {
    CARD_ACTION(CheckTreasureHunt, TreasureHunt)

    TreasureHuntType Type = TreasureHuntType::None;
    std::vector<::HuntData> HuntData;
};

// Draws a card that would bring the hunt forward.
struct ProgressRandomTreasureHunt : ICardAction {
    CARD_ACTION(ProgressRandomTreasureHunt, ActionMoveCard)

    bool DrawFromDeckFailureCase = true;
    bool EligibleForCartographerTitle = true;
    // One card in all, for the first hunter that misses one.
    bool StopAtFirstFind = false;
};

}  // namespace CardActions
