#pragma once

#include <unordered_map>

#include "config/effects/TriggeredEffect.h"

struct AbilityGroup;
struct ActivatedAbility;
struct PlayCardAbility;

// What cards do when they are played or used, in the form of effects that answer events.
class CardTexts {
public:
    const TriggeredEffect& Of(const PlayCardAbility& ability);
    const TriggeredEffect& Of(const ActivatedAbility& ability, const AbilityGroup& group);

private:
    // By the ability, or the group of one, from which the text was made.
    std::unordered_map<const void*, Ptr<TriggeredEffect>> _texts;
};
