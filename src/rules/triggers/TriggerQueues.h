#pragma once

#include <deque>

#include "config/effects/EffectActions.h"
#include "rules/effects/ConditionalArguments.h"
#include "rules/triggers/TriggerEvent.h"

struct TriggeredEffect;

// A triggered effect that answers an event.
struct TriggerContext {
    const ::TriggeredEffect* TriggeredEffect = nullptr;
    // None for the effects of lanes and scenarios.
    ServerCard* EffectOwner = nullptr;
    ::TriggerEvent TriggerEvent;
    // How many waited in the same queue before it.
    int32_t QueueAddCounter = 0;
    // Its place among its owner's effects, -1 when an action queued it.
    int32_t EffectIndex = -1;
    int32_t ActingLaneIndex = -1;
    int32_t ActingLaneIndexType = -1;
    // The same effect of another card set it off.
    bool AnswersItsLike = false;
    // From then on, the effect only waits for the answer to its choice.
    bool DidMainEffectsRun = false;
    bool StartLogged = false;
    bool EndLogged = false;

    // Negative when `lhs` runs first.
    static int32_t SortComparison(const TriggerContext& lhs, const TriggerContext& rhs);
};

// A card that a player draws and may play at once.
struct CardInterruptContext {
    PlayerUniqueId PlayerId;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    CardListSort SelectorSort;
    PlayerConditionalArguments PlayerArguments;
    CardConditionalArguments CardArguments;
    TriggerConditionalArguments TriggerArguments;
    bool FromRuneBreak = false;
    bool RequireProphecyToPlay = false;
    bool IgnoreManaCostRestrictions = false;
    bool PlaySpecificCard = false;
    ServerCard* SpecificCard = nullptr;
    int32_t AssetHash = -1;
};

// What waits in one turn state.
struct TriggerQueues {
    // First in, first out.
    std::deque<TriggerContext> Active;
    // Run in order of `TriggerContext::SortComparison`.
    std::vector<TriggerContext> Pending;
    std::vector<CardInterruptContext> CardDrawInterrupt;
    // Run once the rune breaks of a step are done.
    std::vector<TriggerContext> After;

    bool IsEmpty() const { return Active.empty() && Pending.empty() && CardDrawInterrupt.empty() && After.empty(); }
};
