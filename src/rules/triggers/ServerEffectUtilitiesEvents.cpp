/*
 * Carries an event to the effects that listen for it, and either runs each one or leaves it in a
 * queue. The effects of a source are first narrowed to those of the event's type. The whole list
 * is then tested for re-entry and conditions before its first effect runs. A run puts itself on a
 * stack in a copy of the game state, and events raised with that copy can tell which effects
 * caused them. The history entry is opened before the effects and closed after them, and closing
 * it is also what counts the trigger quests.
 */
#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/history/HistoryLog.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace ServerEffectUtilities {

namespace {

// An effect that runs within itself more often than this is logged. It is stopped only by the depth that the catalog
// allows.
constexpr ptrdiff_t UsualReentries = 3;

using CandidateList = std::vector<EffectCandidate>;

// Finds the effects that listen for the event. They are few.
template <class EffectList>
void GatherCandidates(const EffectList& effects, EffectTriggerType type, CandidateList& candidates) {
    // The caller may pass the same list again for the next source, so what the last one left must
    // go first.
    candidates.clear();
    for (size_t i = 0; i < effects.size(); ++i) {
        // The index is the place in the full effect list, not among the matches. If effects 0 and
        // 2 of three listen for the event, the candidates carry 0 and 2.
        if (effects[i]->TriggerType == type)
            candidates.push_back({.TriggeredEffect = &*effects[i], .EffectIndex = static_cast<int32_t>(i)});
    }
}

// For callers that ask a single source. The returned list is a temporary that lasts until the call
// it is passed to has returned, so it can be handed over as a span directly.
template <class EffectList>
CandidateList GatherCandidates(const EffectList& effects, EffectTriggerType type) {
    CandidateList candidates;
    GatherCandidates(effects, type, candidates);
    return candidates;
}

// Self is the card that brings the effect, which may be another than the inciter. It is null for
// lanes and the scenario.
CardConditionalArguments MakeCardArguments(const TriggerGameState& gameState, ServerCard* selfCard,
                                           const TriggerEvent& triggerEvent) {
    return {.CardCatalog = gameState.CardCatalog,
            .SelfCard = selfCard,
            .InciterCard = triggerEvent.Inciter,
            .EventTargetCard = triggerEvent.Target};
}

void OfferToLanes(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    if (gameState.Players.empty())
        return;
    // The halves of a lane are of one type, so those of the first player stand for both.
    PlayerUniqueId player = gameState.Players.front()->NetId;
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    auto cardArguments = MakeCardArguments(gameState, nullptr, triggerEvent);
    // Filled by all lanes before it is offered, so the conditions of every lane are tested before
    // the first lane effect runs.
    CandidateList candidates;
    for (int32_t lane = 0; lane < catalog.FindLaneCount(GameZoneName::CreatureBoard, player); ++lane) {
        for (CardLaneType type :
             {catalog.QueryCreatureBoardLaneType(player, lane), catalog.QueryCreatureBoardExtraLaneType(player, lane)})
            EvaluateLaneTriggers(type, lane, cardArguments, triggerEvent, candidates);
    }
    TriggerEffectsListInternal(gameState, triggerEvent, candidates, nullptr);
}

void OfferToScenario(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    // A match without a scenario has nothing to ask. A hash for which no scenario is found is
    // passed over in the same way, without a log entry.
    if (gameState.SelectedScenarioHash == UniqueResourceId::InvalidResourceId_)
        return;
    if (Ptr<Scenario> scenario = GameManager::Instance().FindScenario(gameState.SelectedScenarioHash)) {
        TriggerEffectsListInternal(gameState, triggerEvent,
                                   GatherCandidates(scenario->TriggeredEffects, triggerEvent.Type), nullptr);
    }
}

// All cards that are there when it begins are asked, as they are when it is their turn: one may get or lose an effect
// by what another has answered.
void OfferToCards(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    const ServerCardCatalog& catalog = *gameState.CardCatalog;
    // This list is merged with a fresh lookup for each step. The list keeps the cards that
    // listened at the start, and the lookup adds those that have come to listen since. The merge
    // relies on both going up by instance id.
    const CardList answering = catalog.GatherCardsThatAnswer(triggerEvent.Type);
    const CardInstanceId newest = catalog.NewestCard();
    // One list for all of them: some events are answered by every creature of the match.
    CandidateList candidates;
    // The id of the card asked last. The lookup goes on from here, so a card that gains an effect
    // after its place has been passed isn't asked for this event.
    CardInstanceId previous;
    for (auto next = answering.begin();;) {
        ServerCard* card = catalog.FindNextThatAnswers(triggerEvent.Type, previous);
        // A card made while the event is being answered has a higher id than the newest one at the
        // start, and is left out. Otherwise an effect that creates listening cards could keep the
        // loop going.
        if (card && card->InstanceId.Id > newest.Id)
            card = nullptr;
        // Takes the lower id of the two. Say 3 and 7 listened at the start and 3 gives 5 an
        // effect: the lookup finds 5, which comes before 7. Then both sides offer 7, and on a tie
        // the list moves on too, so 7 is asked once.
        if (next != answering.end() && (!card || (*next)->InstanceId.Id <= card->InstanceId.Id))
            card = *next++;
        if (!card)
            return;
        previous = card->InstanceId;
        // Gathered only now, from the effects the card has at its turn. A card that has lost its
        // effect meanwhile gives an empty list and does nothing.
        GatherCandidates(card->TriggeredEffects, triggerEvent.Type, candidates);
        TriggerEffectsListInternal(gameState, triggerEvent, candidates, card);
    }
}

// The innermost run of the effect, on whatever card. None when it isn't running.
const RunningEffect* FindRunning(const TriggerGameState& gameState, const TriggeredEffect& effect) {
    // Goes from the innermost run outwards. Effects are compared by address, so two cards run the
    // same effect only when they share one TriggeredEffect object.
    const RunningEffect* level = gameState.TriggeredEffectStack;
    while (level && level->TriggeredEffect != &effect)
        level = level->Outer;
    return level;
}

// An effect answers nothing that it caused itself, unless it is meant to. It answers its like on another card, but that
// ends there: two of them would go on for ever.
bool MayAnswerNow(const TriggerGameState& gameState, const TriggeredEffect& effect, EffectTriggerType type,
                  const ServerCard* actingCard) {
    if (!effect.AllowReentrancy) {
        const RunningEffect* cause = FindRunning(gameState, effect);
        // Say the effect runs on card A and causes an event that B, with the same effect, may
        // answer. B's run is marked as answering its like, so while it is the innermost run
        // neither A nor a third card may answer with that effect. Lane and scenario effects have a
        // null owner, which equals a null acting card, so they can't answer themselves either.
        return !cause || (cause->Owner != actingCard && !cause->AnswersItsLike);
    }
    // Counts runs on all cards, not just this one. The message first appears when four are on the
    // stack and a fifth is asked for, and the effect is still let through.
    ptrdiff_t running = 0;
    for (const RunningEffect* level = gameState.TriggeredEffectStack; level; level = level->Outer)
        running += level->TriggeredEffect == &effect;
    if (running > UsualReentries)
        Log::Error(Format("Effect from {0} {1} on stack {2} times", actingCard ? actingCard->GetCardName() : "nothing",
                          type, running));
    return true;
}

// True when the effect waits.
bool Enqueue(TriggerQueues* queues, TriggerContext& context) {
    // Between turns there is no queue in which the effect could wait.
    if (!queues)
        return false;
    const TriggeredEffect& effect = *context.TriggeredEffect;
    // The flag for rune breaks outranks the sort order: an effect that has it waits even when its
    // order is Instant.
    if (!effect.AfterRuneBreaks && effect.SortOrder == TriggerSortOrder::Instant)
        return false;
    if (!effect.AfterRuneBreaks && effect.SortOrder == TriggerSortOrder::EndOfActiveQueue) {
        // The queue gets a copy, so later changes to the caller's context don't reach it. This
        // branch leaves QueueAddCounter as it was.
        queues->Active.push_back(context);
        return true;
    }
    std::vector<TriggerContext>& queue = effect.AfterRuneBreaks ? queues->After : queues->Pending;
    // Must be read before the push: it is the number of effects already waiting, so the first in
    // an empty queue gets 0 and the next gets 1.
    context.QueueAddCounter = static_cast<int32_t>(queue.size());
    queue.push_back(context);
    return true;
}

void RunAtOnce(const TriggerGameState& gameState, TriggerContext& context) {
    // This record lives in the stack frame of this call and links to the run outside it. It is
    // gone when the function returns, so nothing may keep the nested state for longer.
    RunningEffect running{context.TriggeredEffect, context.EffectOwner, context.AnswersItsLike,
                          gameState.TriggeredEffectStack};
    // Only the copy gets the new stack. The caller's state still shows the outer run, so nothing
    // has to be taken off afterwards.
    TriggerGameState nested = gameState;
    nested.TriggeredEffectStack = &running;
    EffectDepth depth(*gameState.CardCatalog, context.EffectOwner, context.TriggerEvent.Type);

    StartTriggerEventLog(gameState.Log, context);
    // Between the start and the end of the log entry, so that what the effects write falls within
    // it.
    TestAndExecuteEffectList(nested, context.TriggeredEffect->EffectGroup.Effects, EffectRun::Answering(context));
    EndTriggerEventLog(gameState, context);
}

// Shared by the tests before an effect answers and before it is targeted. With no requirements at
// all it passes without building any arguments. Lane requirements aren't tested here, hence the
// empty list and the empty lane arguments.
bool TestContextConditions(const TriggerGameState& gameState, const TriggerContext& context,
                           const std::vector<Ptr<ITriggerRequirement>>& triggerRequirements,
                           const std::vector<Ptr<ICardRequirement>>& cardRequirements,
                           const std::vector<Ptr<IPlayerRequirement>>& playerRequirements) {
    if (triggerRequirements.empty() && cardRequirements.empty() && playerRequirements.empty())
        return true;
    const TriggerEvent& event = context.TriggerEvent;
    return TestConditions(gameState, {triggerRequirements, cardRequirements, playerRequirements, {}},
                          {event.Value, event.AttributeType}, MakeCardArguments(gameState, context.EffectOwner, event),
                          MakePlayerArguments(gameState, context.EffectOwner, event.Target, event.InciterPlayerState),
                          {});
}

// Wax and wane each count twice, once for the shared goal and once for their own: one wax adds 1
// to WaxWaneTriggerCount and 1 to WaxTriggerCount. A summon counts once, and other types count
// nothing.
void CountTriggerQuests(const TriggerGameState& gameState, const TriggerContext& context) {
    auto count = [&](QuestGoalType goal) {
        ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, context.EffectOwner, nullptr, 1);
    };
    EffectTriggerType type = context.TriggerEvent.Type;
    if (type == EffectTriggerType::Wax || type == EffectTriggerType::Wane) {
        count(QuestGoalType::WaxWaneTriggerCount);
        count(type == EffectTriggerType::Wax ? QuestGoalType::WaxTriggerCount : QuestGoalType::WaneTriggerCount);
    } else if (type == EffectTriggerType::Summon) {
        count(QuestGoalType::SummonTriggerCount);
    }
}

}  // namespace

// Self and opponent are seen from the card that has the effect, not from the inciter. Lanes and
// the scenario have no such card, so the opponent is none for them, and the check keeps the owner
// from being read through a null pointer.
PlayerConditionalArguments MakePlayerArguments(const TriggerGameState& gameState, const ServerCard* selfCard,
                                               const ServerCard* eventTargetCard, PlayerState* inciterPlayer) {
    return {.CardCatalog = gameState.CardCatalog,
            .SelfPlayerState = gameState.FindOwner(selfCard),
            .InciterPlayerState = inciterPlayer,
            .EventTargetPlayerState = gameState.FindOwner(eventTargetCard),
            .OpponentPlayerState = selfCard ? gameState.FindOtherPlayer(selfCard->OwnerNetId) : nullptr};
}

// Each group is finished before the next is tested. What a lane effect has changed by running at
// once is therefore already in place when the scenario and the cards are asked, while a queued
// effect has changed nothing yet.
void TriggerEffectEvent(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    OfferToLanes(gameState, triggerEvent);
    OfferToScenario(gameState, triggerEvent);
    OfferToCards(gameState, triggerEvent);
}

bool TriggerDirectEffectEvent(const TriggerGameState& gameState, const TriggerEvent& triggerEvent) {
    if (!triggerEvent.Inciter) {
        Log::Error("No Inciter specified for Direct Effect Event " + ToString(triggerEvent.Type));
        return false;
    }
    return TriggerDirectEffectEventFromCard(gameState, triggerEvent, triggerEvent.Inciter);
}

bool TriggerDirectEffectEventFromCard(const TriggerGameState& gameState, const TriggerEvent& triggerEvent,
                                      ServerCard* cardWithTriggers) {
    if (!triggerEvent.Inciter || !cardWithTriggers) {
        Log::Error("No Inciter or trigger card specified for Direct Effect Event " + ToString(triggerEvent.Type));
        return false;
    }
    // The inciter is the acting card, so ownership, conditions and the re-entry check all go by
    // it. The other card lends only its effects, and the effect index refers to that card's list.
    return TriggerEffectsListInternal(gameState, triggerEvent,
                                      GatherCandidates(cardWithTriggers->TriggeredEffects, triggerEvent.Type),
                                      triggerEvent.Inciter);
}

bool IsActiveThisTurn(const TriggerGameState& gameState, const ServerCard& card, AttributeType onBothTurns) {
    const PlayerState* owner = gameState.FindOwner(&card);
    return (owner && owner->IsMyTurn) || card.Has(onBothTurns);
}

void TriggerSlay(const TriggerGameState& gameState, ServerCard* killer, ServerCard& victim) {
    // One guard for both events: without a killer, when a card kills itself, when the victim is no
    // creature or when the killer isn't active, neither is raised.
    if (!killer || killer == &victim || !victim.HasSubtype(CardSubtype::Creature) ||
        !IsActiveThisTurn(gameState, *killer, AttributeType::SlayOnBothTurns))
        return;
    TriggerDirectEffectEvent(gameState, {EffectTriggerType::Slay, killer, &victim, gameState.Players});
    TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardSlays, killer, &victim, gameState.Players});
}

void TriggerWhenCardEntersBoard(const TriggerGameState& gameState, ServerCard& movedCard) {
    // Looks at where the card is now, so the move must be complete before this is called. A card
    // that is elsewhere raises no event and counts for no quest.
    if (movedCard.CurrentGameZoneType != GameZoneType::Board)
        return;
    // Only the quest is limited to creatures. Other cards that enter the board still raise the
    // event below.
    if (movedCard.HasSubtype(CardSubtype::Creature))
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::SummonCount, gameState, &movedCard, &movedCard, 1);
    TriggerEffectEvent(gameState, {EffectTriggerType::WhenCardEntersBoard, &movedCard, nullptr, gameState.Players,
                                   movedCard.PowerOnArrival});
}

void EvaluateLaneTriggers(CardLaneType laneType, int32_t laneIndex, const CardConditionalArguments& cardArguments,
                          const TriggerEvent& triggerEvent, std::vector<EffectCandidate>& candidates) {
    const auto& laneTriggers = GameManager::Instance().Config->LaneTriggers;
    auto type = static_cast<size_t>(laneType);
    // A negative type turns into a huge number in the cast, so this one comparison catches values
    // on both sides of the range. A type without triggers of its own has a null entry.
    if (type >= laneTriggers.size() || !laneTriggers[type])
        return;
    for (const LaneTriggerItem& item : laneTriggers[type]->Triggers) {
        // The type is compared first, so conditionals run only for triggers that listen for this
        // event. A trigger without conditionals passes, as all_of is true for an empty list.
        bool answers = item.Trigger->TriggerType == triggerEvent.Type &&
                       std::ranges::all_of(item.Conditionals, [&](const Ptr<ILaneCardConditionalExpression>& test) {
                           return test->Evaluate(laneType, laneIndex, cardArguments);
                       });
        // Appends without clearing, and the index counts on over the lanes: if lane 0 brought two
        // effects, the first from lane 1 gets index 2.
        if (answers)
            candidates.push_back({.TriggeredEffect = item.Trigger.Get(),
                                  .EffectIndex = static_cast<int32_t>(candidates.size()),
                                  .ActingLaneIndex = laneIndex,
                                  .ActingLaneType = static_cast<int32_t>(laneType)});
    }
}

// Works in two passes, so that no effect run here can alter the conditions of another in the same
// list. Of three candidates where one fails its test, one waits and one is instant, the queue
// grows by one, one runs, and the result is true.
bool TriggerEffectsListInternal(const TriggerGameState& gameState, const TriggerEvent& triggerEvent,
                                std::span<const EffectCandidate> candidates, ServerCard* actingCard) {
    std::vector<TriggerContext> runList;
    bool hasAnswered = false;
    for (const EffectCandidate& candidate : candidates) {
        if (!MayAnswerNow(gameState, *candidate.TriggeredEffect, triggerEvent.Type, actingCard))
            continue;
        // AnswersItsLike must be settled here, while the stack still shows what caused the event.
        // A queued context takes the answer along, since its cause may have ended by the time it
        // runs.
        TriggerContext context{.TriggeredEffect = candidate.TriggeredEffect,
                               .EffectOwner = actingCard,
                               .TriggerEvent = triggerEvent,
                               .EffectIndex = candidate.EffectIndex,
                               .ActingLaneIndex = candidate.ActingLaneIndex,
                               .ActingLaneIndexType = candidate.ActingLaneType,
                               .AnswersItsLike = FindRunning(gameState, *candidate.TriggeredEffect) != nullptr};
        if (!TestTriggerEffectConditions(gameState, context))
            continue;
        hasAnswered = true;
        if (!Enqueue(gameState.TriggerQueues, context))
            runList.push_back(context);
    }
    // Taken by reference because logging marks each context as started and ended.
    for (TriggerContext& context : runList)
        RunAtOnce(gameState, context);
    return hasAnswered;
}

bool TestTriggerEffectConditions(const TriggerGameState& gameState, const TriggerContext& context) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    return TestContextConditions(gameState, context, effect.TriggerValueRequirements, effect.TriggerCardRequirements,
                                 effect.TriggerPlayerRequirements);
}

bool TestBeforeTargetingEffectConditions(const TriggerGameState& gameState, const TriggerContext& context) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    return TestContextConditions(gameState, context, {}, effect.BeforeTargetingCardRequirements,
                                 effect.BeforeTargetingPlayerRequirements);
}

void StartTriggerEventLog(HistoryLog* log, TriggerContext& context) {
    // Without a log the context stays unmarked, and the end function leaves early in the same
    // case. A second call for the same context opens no second entry.
    if (!log || context.StartLogged)
        return;
    context.StartLogged = true;

    const TriggeredEffect& effect = *context.TriggeredEffect;
    const TriggerEvent& trigger = context.TriggerEvent;
    const ServerCard* owner = context.EffectOwner;
    HistoryEvent event{
        .Type = CcgRpc::EVENT_TRIGGER,
        .IgnoredByClientLog = effect.IgnoredByClientLog,
        .TriggerType = trigger.TypeFxOverride,
        .SanitizeRule = effect.SanitizeRule,
        .MechanicType = effect.UseGenericIcon ? UIGameMechanicTypes::Generic : UIGameMechanicTypes::Invalid,
        .ActingLaneIndex = context.ActingLaneIndex,
        .ActingLaneType = context.ActingLaneIndexType};
    // The acting player is the owner of the card. Without a card it is the inciting player, but
    // only for an event shown at a lane, and otherwise the field keeps its default.
    if (owner) {
        event.ActingPlayer = owner->OwnerNetId;
        event.Actor = owner->NetUid;
        // In a hand it would tell the opponent about the card. What the effect does there has a look of its own.
        if (owner->CurrentGameZoneType != GameZoneType::Hand)
            event.AssetHash = owner->FindOverrideAssetHash(trigger.TypeFxOverride);
    } else if (event.IsShownAtLane() && trigger.InciterPlayerState) {
        event.ActingPlayer = trigger.InciterPlayerState->NetId;
    }
    // Events with different targets could not be merged.
    if (trigger.Target && !effect.ComplexMergeEffectsWithSelf)
        event.Target = trigger.Target->NetUid;
    log->StartEvent(event);
}

void EndTriggerEventLog(const TriggerGameState& gameState, TriggerContext& context) {
    // Must come before the check below: without a log no start was marked, and every effect would
    // be reported as ended without a start.
    if (!gameState.Log)
        return;
    if (context.EndLogged || !context.StartLogged) {
        const char* fault =
            context.EndLogged ? "Ending an event twice! {0} {1}" : "Ending an event without starting it! {0} {1}";
        return Log::Error(
            Format(fault, context.EffectOwner ? context.EffectOwner->GetCardName() : "", context.TriggerEvent.Type));
    }
    context.EndLogged = true;
    // When the log returns false, neither quests nor merging follow. The trigger quests are
    // counted only past this point, so a run without a log adds nothing to them.
    if (!gameState.Log->EndEvent())
        return;
    CountTriggerQuests(gameState, context);
    if (context.TriggeredEffect->ComplexMergeEffectsWithSelf)
        gameState.Log->AttemptEffectEventMerge();
}

bool IsPlayerDecisionRequired(const TriggerContext& context, const std::vector<CustomDisplayCard>* customCards) {
    const TriggeredEffect& effect = *context.TriggeredEffect;
    // There are two moments to ask. Before the main effects have run, only targeting matters;
    // afterwards, only the custom choice does. With no cards offered, DiscardChoice still asks,
    // while a type that isn't a plain question doesn't.
    if (!context.DidMainEffectsRun)
        return effect.ClientTargetingType != PlayTargetingType::NoTarget;
    const bool hasOffers = customCards && !customCards->empty();
    return effect.CustomUiType != CustomCardUiType::None && (hasOffers || IsPlainQuestion(effect.CustomUiType));
}

bool IsPlainQuestion(CustomCardUiType type) {
    return type == CustomCardUiType::DiscardChoice || type == CustomCardUiType::Exalt ||
           type == CustomCardUiType::DiscardViewZone || type == CustomCardUiType::ChooseManaValue;
}

bool HasBoardRequirement(EffectTriggerType triggerType) {
    return triggerType != EffectTriggerType::LastGaspTrigger;
}

bool IsDirectTrigger(EffectTriggerType triggerType) {
    // Depends on the order of the enum: every value from LastGaspTrigger to Expertise counts, both
    // included. A new trigger type placed between them becomes direct, and one placed outside
    // doesn't.
    return triggerType >= EffectTriggerType::LastGaspTrigger && triggerType <= EffectTriggerType::Expertise;
}

}  // namespace ServerEffectUtilities
