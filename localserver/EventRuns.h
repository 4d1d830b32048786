#pragma once

#include <string>

#include "localserver/LocalBackend.h"

// What accounts do in the event that is on.
namespace EventRuns {

// Counts for the run that is open; does nothing without one.
void AddMatch(LocalBackend& backend, const std::string& ouid, bool isWon);

}  // namespace EventRuns
