#pragma once

#include <map>
#include <vector>

#include "base/Enum.h"

ENUM(GamePhase, int32_t, GatherPlayers, Start, Mulligan, MainLoop, Results);
ENUM(MulliganAction, int32_t, None, Mulligan, Timeout, Commit);

// The hand cards that a player gives back.
struct MulliganResponse {
    MulliganAction Action = MulliganAction::None;
    std::vector<int32_t> MulliganCardNetworkUids;
};

struct GameState {
    ::GamePhase GamePhase = ::GamePhase::GatherPlayers;
    // By the player's id.
    std::map<int32_t, MulliganResponse> MulliganPlayerResponses;
};
