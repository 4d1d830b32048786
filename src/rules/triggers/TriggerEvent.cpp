/*
 * Builds the events that effects may answer. The constructors that take an inciter look up its
 * owner once, so the event keeps that player as found then; the one that takes a player leaves
 * both cards null. TypeFxOverride starts out equal to the type.
 */
#include "rules/triggers/TriggerEvent.h"

#include "rules/triggers/TriggerGameState.h"

TriggerEvent::TriggerEvent(EffectTriggerType type, ServerCard* inciter, PlayerSpan players)
    : TriggerEvent(type, inciter, nullptr, players) {}

TriggerEvent::TriggerEvent(EffectTriggerType type, ServerCard* inciter, ServerCard* target, PlayerSpan players,
                           int32_t value, ::AttributeType attributeType)
    : Type(type),
      Value(value),
      Inciter(inciter),
      Target(target),
      InciterPlayerState(FindOwner(inciter, players)),
      AttributeType(attributeType),
      TypeFxOverride(type) {}

TriggerEvent::TriggerEvent(EffectTriggerType type, PlayerState* inciterPlayer)
    : Type(type), InciterPlayerState(inciterPlayer), TypeFxOverride(type) {}
