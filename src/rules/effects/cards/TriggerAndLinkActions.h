#pragma once

#include "config/effects/TriggeredEffect.h"
#include "rules/effects/ActionArguments.h"
#include "rules/state/CardRecords.h"

namespace CardActions {

// Lets an effect wait among the pending ones, which run in their own order: see `TriggerQueues`.
struct AddTriggerToPendingQueue : ICardAction {
    CARD_ACTION(AddTriggerToPendingQueue, Invalid)

    Ptr<::TriggeredEffect> TriggeredEffect = Make<::TriggeredEffect>();

    // Queues the effect once for each target.
    static void StaticExecute(const ::TriggeredEffect& effect, const CardActionArguments& arguments);
};

// Lets an effect run before all that is pending, behind what is active.
struct AddTriggerToActiveQueue : ICardAction {
    CARD_ACTION(AddTriggerToActiveQueue, Invalid)

    Ptr<::TriggeredEffect> TriggeredEffect = Make<::TriggeredEffect>();
};

// Runs the targets' own effects for a moment that has not come, such as the last gasp of a creature that lives.
struct RunDirectTrigger : ICardAction {
    CARD_ACTION(RunDirectTrigger, TriggeredEffect)

    EffectTriggerType TriggerType = EffectTriggerType::LastGaspTrigger;
    EffectTriggerType TriggerTypeFx = EffectTriggerType::LastGaspTrigger;
};

// Runs the targets' own effects as if they were those of the acting card.
struct RunDirectTriggerOfTarget : ICardAction {
    CARD_ACTION(RunDirectTriggerOfTarget, TriggeredEffect)

    EffectTriggerType TriggerType = EffectTriggerType::LastGaspTrigger;
    EffectTriggerType TriggerTypeFx = EffectTriggerType::LastGaspTrigger;
};

struct CreateLink : ICardAction {
    CARD_ACTION(CreateLink, Link)

    struct LinkBehavior {
        DESCRIBED(LinkBehavior)

        bool HiddenFromOwner = false;
        bool HiddenFromOpponent = false;
        // What the link survives, at each end.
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
};

struct RemoveLinksByType : ICardAction {
    CARD_ACTION(RemoveLinksByType, RemoveLink)

    ::LinkType LinkType = ::LinkType();
    LinkedCard::LinkRole LinkRole = LinkedCard::LinkRole::Source;
};

struct AddHanger : ICardAction {
    CARD_ACTION(AddHanger, Invalid)

    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    bool RemoveOnDiscard = false;
    bool RemoveOnLeavingBoard = true;
    bool IncludeSelfAsSourceImage = false;
};

}  // namespace CardActions
