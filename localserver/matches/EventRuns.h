#pragma once

#include <optional>
#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// What accounts do in the event that is on.
namespace EventRuns {

// "table", "lanterns" or "weekend", or "" for one after the other; false for any other.
bool ChooseKind(LocalBackend& backend, std::string_view name);
// Whether the account plays its event against the computer.
bool IsSolo(const LocalBackend& backend, const std::string& ouid);
// The one that the player has chosen; none without a run.
std::optional<StoredDeck> FindDeck(LocalBackend& backend, const std::string& ouid);
// In the run that is open.
int64_t CountWins(const LocalBackend& backend, const std::string& ouid);
// Earlier clients deleted the deck that the player builds, when they were left while it was empty. The content may have
// lost the one that the player has chosen.
void ReplaceLostDeck(LocalBackend& backend, const std::string& ouid);
// Counts for the run that is open; does nothing without one.
void AddMatch(LocalBackend& backend, const std::string& ouid, bool isWon);

}  // namespace EventRuns

}  // namespace LocalServer
