#pragma once

#include <string>

#include "base/Neighbour.h"

// The match that the player is in, if any.
class RunningMatch : public Neighbour<RunningMatch> {
public:
    virtual void KickSpectators(const std::string& /*reason*/) {}
    virtual void PlayerExitGameRequested() {}
    virtual void StopMatch() {}
    // Empty without a match.
    virtual std::string CurrentGameserverVersion() { return {}; }
};
