#include "rules/effects/cards/TriggerAndLinkActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(AddTriggerToPendingQueue) {
    FIELD(TriggeredEffect);
}

DESCRIBE(AddTriggerToActiveQueue) {
    FIELD(TriggeredEffect);
}

DESCRIBE(RunDirectTrigger) {
    FIELD(TriggerType);
    FIELD(TriggerTypeFx);
}

DESCRIBE(RunDirectTriggerOfTarget) {
    FIELD(TriggerType);
    FIELD(TriggerTypeFx);
}

DESCRIBE(CreateLink::LinkBehavior) {
    FIELD(HiddenFromOwner);
    FIELD(HiddenFromOpponent);
    FIELD(TargetSilenceException);
    FIELD(TargetStealException);
    FIELD(SourceStealException);
    FIELD(SourceSilenceException);
    FIELD(SourceLeavingBoardException);
    FIELD(TargetLeavingBoardException);
}

DESCRIBE(CreateLink) {
    FIELD(UseSelfAsSource);
    FIELD(SourceSelectors);
    FIELD(LinkType);
    FIELD(Behavior);
}

DESCRIBE(RemoveLinksByType) {
    FIELD(LinkType);
    FIELD(LinkRole);
}

DESCRIBE(AddHanger) {
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(RemoveOnDiscard);
    FIELD(RemoveOnLeavingBoard);
    FIELD(IncludeSelfAsSourceImage);
}

void AddTriggerToPendingQueue::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.AddTriggerToPendingQueue.Execute");
}

void AddTriggerToActiveQueue::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.AddTriggerToActiveQueue.Execute");
}

void RunDirectTrigger::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.RunDirectTrigger.Execute");
}

void RunDirectTriggerOfTarget::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.RunDirectTriggerOfTarget.Execute");
}

void CreateLink::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.CreateLink.Execute");
}

void RemoveLinksByType::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.RemoveLinksByType.Execute");
}

void AddHanger::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.AddHanger.Execute");
}

}  // namespace CardActions
