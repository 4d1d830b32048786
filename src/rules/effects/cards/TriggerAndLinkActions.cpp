/*
 * Lets card effects queue or run triggered effects, tie cards together with links and attach
 * hangers to them. Queued effects are added to Pending or Active once for each target and wait
 * there, while direct triggers go to ServerEffectUtilities at once, with an event that MakeEvent
 * builds from the current one. CreateLink ties one source card to each target under common rules,
 * which say from whom the link is hidden and what it survives. AddHanger looks at the links of the
 * acting card to decide whether a hanger refers back to it.
 */
#include "rules/effects/cards/TriggerAndLinkActions.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Selectors.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace CardActions {

DESCRIBE(AddTriggerToPendingQueue, TriggeredEffect);
DESCRIBE(AddTriggerToActiveQueue, TriggeredEffect);
DESCRIBE(RunDirectTrigger, TriggerType, TriggerTypeFx);
DESCRIBE(RunDirectTriggerOfTarget, TriggerType, TriggerTypeFx);
DESCRIBE(CreateLink::LinkBehavior, HiddenFromOwner, HiddenFromOpponent, TargetSilenceException, TargetStealException,
         SourceStealException, SourceSilenceException, SourceLeavingBoardException, TargetLeavingBoardException);
DESCRIBE(CreateLink, UseSelfAsSource, SourceSelectors, LinkType, Behavior);
DESCRIBE(RemoveLinksByType, LinkType, LinkRole);
DESCRIBE(AddHanger, DisplayTitle, DisplayText, RemoveOnDiscard, RemoveOnLeavingBoard, IncludeSelfAsSourceImage);

// ---- Triggers ----

template <class Queue>
static void AddToQueue(Queue TriggerQueues::* queue, const TriggeredEffect& effect,
                       const CardActionArguments& arguments) {
    const TriggerGameState& gameState = arguments.TriggerGameState;
    // Between turns there is no queue in which the effect could wait.
    if (!gameState.TriggerQueues)
        return;
    // The member pointer selects the queue, and the template allows the two queues to differ in
    // type.
    Queue& waiting = gameState.TriggerQueues->*queue;
    // The entry takes the address of the effect, so the effect has to live until the entry has
    // been dealt with. QueueAddCounter is the length of the queue before the entry goes in: if two
    // entries are waiting, the next two targets get 2 and 3.
    for (ServerCard* target : arguments.ValidTargetList)
        waiting.push_back({.TriggeredEffect = &effect,
                           .EffectOwner = target,
                           .TriggerEvent = TriggerEvent(effect.TriggerType, target, gameState.Players),
                           .QueueAddCounter = static_cast<int32_t>(waiting.size())});
}

void AddTriggerToPendingQueue::Execute(const CardActionArguments& actionArguments) const {
    // Hands over the effect that this action holds. StaticExecute accepts an effect from elsewhere
    // too, as long as it outlives its wait in the queue.
    StaticExecute(*TriggeredEffect, actionArguments);
}

void AddTriggerToPendingQueue::StaticExecute(const ::TriggeredEffect& effect, const CardActionArguments& arguments) {
    AddToQueue(&TriggerQueues::Pending, effect, arguments);
}

void AddTriggerToActiveQueue::Execute(const CardActionArguments& actionArguments) const {
    AddToQueue(&TriggerQueues::Active, *TriggeredEffect, actionArguments);
}

// Serves both direct trigger actions, which share the field names TriggerType and TriggerTypeFx.
// The event target, the value and the attribute are carried over from the event being handled now,
// so the effects that run work with its numbers and not with fresh ones.
template <class Action>
static TriggerEvent MakeEvent(const Action& action, ServerCard* inciter, const CardActionArguments& arguments) {
    const TriggerConditionalArguments& trigger = arguments.TriggerArguments;
    TriggerEvent event(action.TriggerType, inciter, arguments.CardArguments.EventTargetCard,
                       arguments.TriggerGameState.Players, trigger.TriggerValue, trigger.TriggerAttribute);
    event.TypeFxOverride = action.TriggerTypeFx;
    return event;
}

void RunDirectTrigger::Execute(const CardActionArguments& actionArguments) const {
    // Each target needs an event of its own, because it is the inciter of that event.
    for (ServerCard* target : actionArguments.ValidTargetList)
        ServerEffectUtilities::TriggerDirectEffectEvent(actionArguments.TriggerGameState,
                                                        MakeEvent(*this, target, actionArguments));
}

void RunDirectTriggerOfTarget::Execute(const CardActionArguments& actionArguments) const {
    // One event serves all targets: the acting card is the inciter throughout, and a target only
    // supplies the effects that run.
    const TriggerEvent event = MakeEvent(*this, actionArguments.CardArguments.SelfCard, actionArguments);
    for (ServerCard* target : actionArguments.ValidTargetList)
        ServerEffectUtilities::TriggerDirectEffectEventFromCard(actionArguments.TriggerGameState, event, target);
}

// ---- Links ----

static LinkBreakExceptions Combine(bool silence, bool steal, bool leavingBoard) {
    using enum LinkBreakExceptions;
    // Each flag that is set adds its bit, and the casts are needed because a scoped enum has no |
    // operator of its own. Silence and leaving the board without steal give Silenced | LeftBoard;
    // no flag at all gives 0, a link without exceptions.
    return static_cast<LinkBreakExceptions>((silence ? static_cast<int32_t>(Silenced) : 0) |
                                            (steal ? static_cast<int32_t>(SwitchedOwners) : 0) |
                                            (leavingBoard ? static_cast<int32_t>(LeftBoard) : 0));
}

void CreateLink::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    // With UseSelfAsSource off, the source is the first card that SourceSelectors accept. If there
    // is no source, no link is made and nothing is logged.
    ServerCard* source = UseSelfAsSource ? actionArguments.CardArguments.SelfCard
                                         : CardConditionals::FindFirstSelected(
                                               SourceSelectors, catalog.GatherDynamicCardList(), actionArguments);
    if (!source)
        return;
    // The two ends have separate exceptions, so a link can survive the silencing of its source and
    // still break on that of its target. Combine takes silence, steal and leaving the board in
    // this order, which is not the order of the fields in LinkBehavior; swapped flags would still
    // compile.
    const LinkRules rules{.HiddenFromOwner = Behavior.HiddenFromOwner,
                          .HiddenFromOpponent = Behavior.HiddenFromOpponent,
                          .SourceExceptions = Combine(Behavior.SourceSilenceException, Behavior.SourceStealException,
                                                      Behavior.SourceLeavingBoardException),
                          .TargetExceptions = Combine(Behavior.TargetSilenceException, Behavior.TargetStealException,
                                                      Behavior.TargetLeavingBoardException)};
    for (ServerCard* target : actionArguments.ValidTargetList)
        source->CreateLink(target, LinkType, rules);
    // The links stand with or without a log; the rest only reports them, in one item for all
    // targets.
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_LINK, source, actionArguments.AssetHash);
    item->set_acting_player_instance_id(source->OwnerNetId.Id);
    item->set_sanitize_rule(static_cast<CcgRpc::SanitizeRule>(source->LinkedCards.back().WhoMustNotSee()));
    for (const ServerCard* target : actionArguments.ValidTargetList)
        AddMinimalCard(*item, *target, catalog);
    gameState.Log->AddInstant(std::move(item));
}

void RemoveLinksByType::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // The reason given is Editor, for which Combine has no exception flag.
    for (ServerCard* target : actionArguments.ValidTargetList)
        target->RemoveLinksByType(*gameState.CardCatalog, LinkType, LinkRole, LinkBreakReasons::Editor, gameState.Log);
}

// ---- AddHanger ----

void AddHanger::Execute(const CardActionArguments& actionArguments) const {
    const ServerCard* self = actionArguments.CardArguments.SelfCard;
    // One record is used for all targets, and only LinkedTo differs between them. The texts go in
    // as raw keys. The source card is 0 unless the image is asked for and there is an acting card.
    ServerCardHanger hanger{.HangerText = {DisplayTitle.RawKey, DisplayText.RawKey},
                            .RemoveOnDiscard = RemoveOnDiscard,
                            .RemoveOnLeavingBoard = RemoveOnLeavingBoard,
                            .SourceCardReference = {IncludeSelfAsSourceImage && self ? self->CardId : 0}};
    for (ServerCard* target : actionArguments.ValidTargetList) {
        // Goes by the acting card's own list of links and compares net ids, while LinkedTo below
        // takes the instance id.
        const bool isLinked = self && std::ranges::count(self->LinkedCards, target->NetUid, &LinkedCard::LinkedToNetId);
        // Has to be assigned on every pass, also for a target without a link. Otherwise the id set
        // for a linked first target would still be in the shared record when an unlinked second
        // one gets its hanger.
        hanger.LinkedTo = isLinked ? self->InstanceId : CardInstanceId();
        target->AddHanger(hanger);
    }
    // Sent once after the loop, when all targets have been given their hanger.
    HistoryLoggingUtilities::LogFullCardRefresh(actionArguments.TriggerGameState, actionArguments.ValidTargetList,
                                                ClientLog::Ignores);
}

}  // namespace CardActions
