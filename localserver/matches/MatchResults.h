#pragma once

#include "localserver/matches/HostedMatch.h"

namespace LocalServer {

// What a match changes for those who have played it: ranks, the story, events, rewards.
namespace MatchResults {

void Apply(LocalBackend& backend, const HostedMatch& match);
// What the player has won today by victories, which has a limit.
int64_t GoldOfToday(const LocalBackend& backend, const std::string& ouid);

}  // namespace MatchResults

}  // namespace LocalServer
