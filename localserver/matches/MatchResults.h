#pragma once

#include "localserver/matches/HostedMatch.h"

namespace LocalServer {

// What a match changes for those who have played it: ranks, the story, events, rewards.
namespace MatchResults {

void Apply(LocalBackend& backend, const HostedMatch& match);

}  // namespace MatchResults

}  // namespace LocalServer
