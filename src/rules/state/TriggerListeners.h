#pragma once

#include <array>
#include <bitset>

#include "config/effects/EffectTriggerType.h"
#include "rules/state/MatchLists.h"

// Which cards have an effect for which event. Events are many and listeners few, so nobody else should be asked.
class TriggerListeners {
public:
    static constexpr size_t NumTypes = static_cast<size_t>(EffectTriggerType::AbilityEffect) + 1;
    using Types = std::bitset<NumTypes>;

    void Update(ServerCard& card, const Types& before, const Types& now);
    // In order of creation.
    const CardList& For(EffectTriggerType type) const;

private:
    std::array<CardList, NumTypes> _cards;
};
