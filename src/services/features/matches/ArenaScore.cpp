/*
 * Adds up the wins and losses of all matches in a run: matches of 2-1 and 1-0 give 3 wins and 1
 * loss. No run gives zeros.
 */
#include "services/features/matches/ArenaScore.h"

ArenaScore::WinsAndLosses ArenaScore::GetArenaInstanceTotalWinLossCounts(const Ptr<ArenaClientInstance>& run) {
    WinsAndLosses total;
    if (!run)
        return total;
    for (const ArenaClientMatch& match : run->matches) {
        total.Wins += match.wins;
        total.Losses += match.losses;
    }
    return total;
}
