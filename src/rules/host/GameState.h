#pragma once

#include "rules/host/Mulligan.h"

ENUM(GamePhase, int32_t, GatherPlayers, Start, Mulligan, MainLoop, Results);

// How far the match has come.
struct GameState {
    ::GamePhase GamePhase = ::GamePhase::GatherPlayers;
    ::Mulligan Mulligan;
};
