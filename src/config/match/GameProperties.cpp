#include "config/match/GameProperties.h"

DESCRIBE(GameProperties) {
    FIELD(NumPlayers);
    FIELD(TurnDuration);
    FIELD(MinDeckSize);
    FIELD(MaxDeckSize);
    FIELD(MulliganDisabled);
    FIELD(MulliganTimeInSeconds);
    FIELD(MainPhaseTimeInSeconds);
    FIELD(InterruptTimeInSeconds);
    FIELD(UnderPenaltyTimeInSeconds);
    FIELD(DiscardToHandSizeAtTurnEnd);
    FIELD(SkipGameStartSummonTrigger);
    FIELD(NoSleepOnFirstPlayerTurn);
    FIELD(AiDelayBetweenActions);
    FIELD(BoardPostProcessEffect);
    FIELD(GameStartActions);
    FIELD(TurnStartActions);
    FIELD(TurnEndActions);
    FIELD(LossConditions);
}
