#pragma once

#include "config/cards/AttributeType.h"
#include "config/effects/EffectTriggerType.h"
#include "rules/state/MatchLists.h"

// Something that effects may answer.
struct TriggerEvent {
    TriggerEvent() = default;
    explicit TriggerEvent(EffectTriggerType type) : Type(type), TypeFxOverride(type) {}
    // The inciter may be none; its owner is looked up among `players`.
    TriggerEvent(EffectTriggerType type, ServerCard* inciter, PlayerSpan players);
    TriggerEvent(EffectTriggerType type, ServerCard* inciter, ServerCard* target, PlayerSpan players, int32_t value = 0,
                 ::AttributeType attributeType = ::AttributeType::None);
    TriggerEvent(EffectTriggerType type, PlayerState* inciterPlayer);

    EffectTriggerType Type = EffectTriggerType::Invalid;
    int32_t Value = 0;
    ServerCard* Inciter = nullptr;
    ServerCard* Target = nullptr;
    PlayerState* InciterPlayerState = nullptr;
    ::AttributeType AttributeType = ::AttributeType::None;
    // The trigger whose visual effect is shown.
    EffectTriggerType TypeFxOverride = EffectTriggerType::Invalid;
};
