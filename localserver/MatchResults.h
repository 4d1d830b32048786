#pragma once

#include "localserver/HostedMatch.h"

// What a match changes for those who have played it: ranks, the story, events, rewards.
namespace MatchResults {

void Apply(LocalBackend& backend, const HostedMatch& match);

}  // namespace MatchResults
