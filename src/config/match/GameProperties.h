#pragma once

#include "config/effects/EffectActions.h"
#include "config/effects/Requirements.h"

// A full-screen effect of the board.
ENUM(BoardPostProcessEffect, int32_t, None, MemoryHaze);

// The rules of a match.
struct GameProperties : Record {
    DESCRIBED(GameProperties, Record)

    int32_t NumPlayers = 0;
    int32_t TurnDuration = 0;
    int32_t MinDeckSize = 0;
    int32_t MaxDeckSize = 0;
    bool MulliganDisabled = false;
    int32_t MulliganTimeInSeconds = 0;
    int32_t MainPhaseTimeInSeconds = 0;
    int32_t InterruptTimeInSeconds = 0;
    // Replaces longer times for a player who has let a whole turn pass.
    int32_t UnderPenaltyTimeInSeconds = 0;
    bool DiscardToHandSizeAtTurnEnd = false;
    bool SkipGameStartSummonTrigger = false;
    bool NoSleepOnFirstPlayerTurn = false;
    // In seconds.
    float AiDelayBetweenActions = 1;
    ::BoardPostProcessEffect BoardPostProcessEffect = BoardPostProcessEffect::None;
    std::vector<PlayerEffectAction> GameStartActions;
    std::vector<PlayerEffectAction> TurnStartActions;
    std::vector<PlayerEffectAction> TurnEndActions;
    // Any of them loses the match.
    std::vector<Ptr<IPlayerRequirement>> LossConditions;
};
