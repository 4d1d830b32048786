#pragma once

#include "services/features/matches/Arena.h"

namespace ArenaScore {

struct WinsAndLosses {
    int32_t Wins = 0;
    int32_t Losses = 0;
};
// The run may be none.
WinsAndLosses GetArenaInstanceTotalWinLossCounts(const Ptr<ArenaClientInstance>& run);

}  // namespace ArenaScore
