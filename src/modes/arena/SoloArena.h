#pragma once

#include "app/State.h"
#include "services/features/matches/Arena.h"

// A run in the solo arena.
// STAND-IN
class SoloArena : public State {
    DESCRIBED(SoloArena, State)

public:
static Ptr<ArenaClientInstance> GetSoloArenaInstanceData() { return nullptr; }
void OnResignSucceeded() {}
};
