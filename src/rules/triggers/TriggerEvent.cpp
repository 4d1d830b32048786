#include "rules/triggers/TriggerEvent.h"

#include <algorithm>

#include "rules/state/PlayerState.h"
#include "rules/state/ServerCard.h"

static PlayerState* FindOwner(const ServerCard* card, PlayerSpan players) {
    if (!card)
        return nullptr;
    auto owner = std::ranges::find(players, card->OwnerNetId, &PlayerState::NetId);
    return owner == players.end() ? nullptr : *owner;
}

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
