#pragma once

#include "app/State.h"
#include "services/features/matches/Arena.h"

// A run in the versus arena.
// STAND-IN
class VersusArena : public State {
    DESCRIBED(VersusArena, State)

public:
static Ptr<ArenaClientInstance> GetVersusArenaInstanceData() { return nullptr; }
void OnResignSucceeded() {}
};
