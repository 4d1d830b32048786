#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// The arena runs of accounts.
namespace ArenaRuns {

// As clients save decks, with "isValid"; null unless a run is ready for a match. `arenaType` is "solo" or "versus".
JsonValue FindDeck(LocalBackend& backend, const std::string& ouid, const std::string& arenaType);
// Whom the player meets at that place of the solo run, as clients get it; null unless the match can be played now.
JsonValue FindOpponent(LocalBackend& backend, const std::string& ouid, int64_t orderIndex);
// The place is that of the run's match. Does nothing without such a match.
void AddMatch(LocalBackend& backend, const std::string& ouid, const std::string& arenaType, int64_t orderIndex,
              bool isWon);

}  // namespace ArenaRuns

}  // namespace LocalServer
