#pragma once

#include <array>
#include <bitset>

#include "config/effects/EffectTriggerType.h"
#include "config/match/MatchIds.h"
#include "rules/state/MatchLists.h"

// Which cards have an effect for which event, and which grant auras. Events are many and listeners few, so nobody else
// should be asked.
class TriggerListeners {
public:
    // Stands behind the types of events.
    static constexpr size_t GrantsAuras = static_cast<size_t>(EffectTriggerType::AbilityEffect) + 1;
    static constexpr size_t NumTypes = GrantsAuras + 1;
    using Types = std::bitset<NumTypes>;

    void Update(ServerCard& card, const Types& before, const Types& now);
    // In order of creation.
    const CardList& For(EffectTriggerType type) const;
    // None when no later card answers.
    ServerCard* FindNext(EffectTriggerType type, CardInstanceId previous) const;
    const CardList& WithAuras() const { return _cards[GrantsAuras]; }

private:
    std::array<CardList, NumTypes> _cards;
};
