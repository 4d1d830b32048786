#pragma once

#include <string>
#include <vector>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// The arena runs of accounts.
namespace ArenaRuns {

// As clients save decks, with "isValid"; null unless a run is ready for a match. `arenaType` is "solo" or "versus".
JsonValue FindDeck(LocalBackend& backend, const std::string& ouid, const std::string& arenaType);
// Whom the player meets at that place of the solo run, as clients get it; null unless the match can be played now.
JsonValue FindOpponent(LocalBackend& backend, const std::string& ouid, int64_t orderIndex);
// Of such an opponent's match, by name; empty where they are the usual ones.
std::vector<std::string> FindLanes(const JsonValue& opponent);
// The place is that of the run's match. Does nothing without such a match.
void AddMatch(LocalBackend& backend, const std::string& ouid, const std::string& arenaType, int64_t orderIndex,
              bool isWon);

// Adds "soloArena" and "versusArena" to a profile's ratings. They go from 9 to 1, a step for each run with all wins.
JsonValue WithRanks(LocalBackend& backend, const std::string& ouid, JsonValue ratings);
void SetRanksSeen(LocalBackend& backend, const std::string& ouid);

}  // namespace ArenaRuns

}  // namespace LocalServer
