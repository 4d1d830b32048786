#pragma once

#include "match/protocol/Messages.h"
#include "services/core/social/Presence.h"

// What the host's welcome tells about a match, for those who use it outside of the match.
namespace MatchFacts {

// For the screens after the match, and for playing it again.
void Remember(const CcgRpc::InitClient& welcome);
// What the player's friends see.
Presence::UserPresence FindPresence(const CcgRpc::InitClient& welcome);

}  // namespace MatchFacts
