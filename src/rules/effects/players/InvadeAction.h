#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"

namespace PlayerActions {

// Opens a gate on the board of a player who has none. Further invasions raise the event `Invade` at the strongest gate;
// what it gains by them is an effect of its own.
struct Invade : IPlayerAction {
    PLAYER_ACTION(Invade, Invade)

    // The gate card of the content.
    EditorCardReference GateReference{static_cast<int32_t>(3582375987u)};
    ActionValueData TimesToInvade{1};
    bool IsSummonInvade = false;
};

}  // namespace PlayerActions
