#pragma once

#include <optional>
#include <string>
#include <vector>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// The arena runs of accounts.
namespace ArenaRuns {

// None unless a run is ready for a match. `arenaType` is "solo" or "versus".
std::optional<StoredDeck> FindDeck(LocalBackend& backend, const std::string& ouid, const std::string& arenaType);
// The match at that place of the solo run; none unless it can be played now.
std::optional<ArenaMatch> FindMatch(LocalBackend& backend, const std::string& ouid, int64_t orderIndex);
// Whom the computer plays in the next match of the versus run. 0 without one, and in runs of earlier builds.
int32_t FindRival(LocalBackend& backend, const std::string& ouid);
// Content may have lost the class or cards of a run since the player was here last.
void FitContent(LocalBackend& backend, const std::string& ouid);
// In the run that is open.
int64_t CountWins(LocalBackend& backend, const std::string& ouid, const std::string& arenaType);
// The names of the lanes; empty where the match has the usual ones.
std::vector<std::string> FindLanes(const ArenaMatch& match);
// `orderIndex` is the place of the match in the run. Does nothing without such a match.
void AddMatch(LocalBackend& backend, const std::string& ouid, const std::string& arenaType, int64_t orderIndex,
              bool isWon);

// Adds the `ArenaRanks` to a profile's ratings. A run with all wins brings the next rank.
JsonValue WithRanks(LocalBackend& backend, const std::string& ouid, JsonValue ratings);
void SetRanksSeen(LocalBackend& backend, const std::string& ouid);

}  // namespace ArenaRuns

}  // namespace LocalServer
