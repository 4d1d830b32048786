/*
 * Lists the fields that set up a match: player count, deck sizes, time limits, turn rules, actions
 * at set moments and loss conditions.
 */
#include "config/match/GameProperties.h"

DESCRIBE(GameProperties, NumPlayers, TurnDuration, MinDeckSize, MaxDeckSize, MulliganDisabled, MulliganTimeInSeconds,
         MainPhaseTimeInSeconds, InterruptTimeInSeconds, UnderPenaltyTimeInSeconds, DiscardToHandSizeAtTurnEnd,
         SkipGameStartSummonTrigger, NoSleepOnFirstPlayerTurn, AiDelayBetweenActions, BoardPostProcessEffect,
         GameStartActions, TurnStartActions, TurnEndActions, LossConditions);
