#pragma once

#include "config/effects/EffectActions.h"
#include "rules/effects/ConditionalArguments.h"
#include "rules/triggers/TriggerGameState.h"

// What every action is handed.
struct ActionArguments {
    ::TriggerGameState TriggerGameState;
    CardConditionalArguments CardArguments;
    PlayerConditionalArguments PlayerArguments;
    TriggerConditionalArguments TriggerArguments;
    // The visual effect to show, -1 for none.
    int32_t AssetHash = -1;
};

// The targets are never empty, and in the order that the effect's sort left.
struct CardActionArguments : ActionArguments {
    CardList ValidTargetList;
    // The effect names no visual of its own.
    bool UsingDefaultFx = false;
};

struct PlayerActionArguments : ActionArguments {
    std::vector<PlayerState*> ValidTargetList;
};

// These stand at the top of an action and name its usual visual effect, `Invalid` for none.
#define CARD_ACTION(T, fx) EFFECT_ACTION(T, ICardAction, CardActionArguments, fx)
#define PLAYER_ACTION(T, fx) EFFECT_ACTION(T, IPlayerAction, PlayerActionArguments, fx)

#define EFFECT_ACTION(T, Interface, Arguments, fx)  \
    DESCRIBED(T, Interface)                         \
    CardFxAction GetFxActionType() const override { \
        return CardFxAction::fx;                    \
    }                                               \
    void Execute(const Arguments& actionArguments) const override;
