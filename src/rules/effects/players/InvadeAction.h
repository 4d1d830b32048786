#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"

namespace PlayerActions {

// Opens a gate on the board of a player who has none. Any further invasion calls the strongest one, whose own effect
// answers.
struct Invade : IPlayerAction {
    PLAYER_ACTION(Invade, Invade)

    // The gate card of the content.
    EditorCardReference GateReference{static_cast<int32_t>(3582375987u)};
    ActionValueData TimesToInvade{1};
    bool IsSummonInvade = false;
};

}  // namespace PlayerActions
