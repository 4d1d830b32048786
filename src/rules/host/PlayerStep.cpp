/*
 * Opens the history event of a decision and notes this in its sequence, and queues a card's text
 * as an active trigger.
 */
#include "rules/host/PlayerStep.h"

void PlayerStep::StartEvent(const HistoryEvent& event) const {
    Sequence().EventStarted = true;
    Match.Log->StartEvent(event);
}

void PlayerStep::QueueCardText(const TriggeredEffect& text, ServerCard& card, EffectTriggerType type) const {
    TriggerContext context{.TriggeredEffect = &text, .EffectOwner = &card};
    context.TriggerEvent = TriggerEvent(type, &card, Match.Players);
    Match.TriggerQueues->Active.push_back(std::move(context));
}
