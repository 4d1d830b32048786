#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"

namespace PlayerActions {

// Opens a gate on the player's board, or strengthens the one that is there.
struct Invade : IPlayerAction {
    PLAYER_ACTION(Invade, Invade)

    // The gate card of the content.
    EditorCardReference GateReference{static_cast<int32_t>(3582375987u)};
    ActionValueData TimesToInvade{1};
    bool IsSummonInvade = false;
};

}  // namespace PlayerActions
