#include "rules/effects/cards/TreasureHuntActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(IncrementQuestProgress) {
    FIELD(QuestType);
    FIELD(IncrementAmount);
    FIELD(UseQuestTargetSelector);
    FIELD(QuestTargetSelector);
}

DESCRIBE(CheckTreasureHunt) {
    FIELD(Type);
    FIELD(HuntData);
}

DESCRIBE(ProgressRandomTreasureHunt) {
    FIELD(DrawFromDeckFailureCase);
    FIELD(EligibleForCartographerTitle);
}

void IncrementQuestProgress::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.IncrementQuestProgress.Execute");
}

void CheckTreasureHunt::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.CheckTreasureHunt.Execute");
}

void ProgressRandomTreasureHunt::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ProgressRandomTreasureHunt.Execute");
}

}  // namespace CardActions
