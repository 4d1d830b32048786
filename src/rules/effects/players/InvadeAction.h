#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"

namespace PlayerActions {

// Opens a gate on the player's board, or strengthens the one that is there.
struct Invade : IPlayerAction {
    DESCRIBED(Invade, IPlayerAction)

    // The gate card of the content.
    EditorCardReference GateReference{static_cast<int32_t>(3582375987u)};
    ActionValueData TimesToInvade{1};
    bool IsSummonInvade = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invade; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

}  // namespace PlayerActions
