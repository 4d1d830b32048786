#pragma once

#include "config/effects/TriggeredEffect.h"
#include "rules/effects/ActionArguments.h"
#include "rules/state/CardRecords.h"

namespace CardActions {

struct AddTriggerToPendingQueue : ICardAction {
    DESCRIBED(AddTriggerToPendingQueue, ICardAction)

    Ptr<::TriggeredEffect> TriggeredEffect = Make<::TriggeredEffect>();

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct AddTriggerToActiveQueue : ICardAction {
    DESCRIBED(AddTriggerToActiveQueue, ICardAction)

    Ptr<::TriggeredEffect> TriggeredEffect = Make<::TriggeredEffect>();

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Runs the targets' own effects for a moment that has not come.
struct RunDirectTrigger : ICardAction {
    DESCRIBED(RunDirectTrigger, ICardAction)

    EffectTriggerType TriggerType = EffectTriggerType::LastGaspTrigger;
    EffectTriggerType TriggerTypeFx = EffectTriggerType::LastGaspTrigger;

    CardFxAction GetFxActionType() const override { return CardFxAction::TriggeredEffect; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// The same as if they were the acting card's.
struct RunDirectTriggerOfTarget : ICardAction {
    DESCRIBED(RunDirectTriggerOfTarget, ICardAction)

    EffectTriggerType TriggerType = EffectTriggerType::LastGaspTrigger;
    EffectTriggerType TriggerTypeFx = EffectTriggerType::LastGaspTrigger;

    CardFxAction GetFxActionType() const override { return CardFxAction::TriggeredEffect; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct CreateLink : ICardAction {
    DESCRIBED(CreateLink, ICardAction)

    struct LinkBehavior {
        DESCRIBED(LinkBehavior)

        bool HiddenFromOwner = false;
        bool HiddenFromOpponent = false;
        bool TargetSilenceException = false;
        bool TargetStealException = false;
        bool SourceStealException = false;
        bool SourceSilenceException = false;
        bool SourceLeavingBoardException = false;
        bool TargetLeavingBoardException = false;
    };

    bool UseSelfAsSource = true;
    std::vector<Ptr<ICardConditionalExpression>> SourceSelectors;
    ::LinkType LinkType = ::LinkType();
    LinkBehavior Behavior;

    CardFxAction GetFxActionType() const override { return CardFxAction::Link; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct RemoveLinksByType : ICardAction {
    DESCRIBED(RemoveLinksByType, ICardAction)

    ::LinkType LinkType = ::LinkType();
    LinkedCard::LinkRole LinkRole = LinkedCard::LinkRole::Source;

    CardFxAction GetFxActionType() const override { return CardFxAction::RemoveLink; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct AddHanger : ICardAction {
    DESCRIBED(AddHanger, ICardAction)

    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool RemoveOnDiscard = false;
    bool RemoveOnLeavingBoard = true;
    bool IncludeSelfAsSourceImage = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

}  // namespace CardActions
