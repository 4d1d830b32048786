#pragma once

#include <memory>

#include "localserver/matches/RunningMatches.h"

namespace LocalServer {

// Lets players watch their friends' matches.
namespace Spectators {

void Connect(LocalBackend& backend, std::shared_ptr<const RunningMatches> matches);

}  // namespace Spectators

}  // namespace LocalServer
