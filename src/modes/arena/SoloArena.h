#pragma once

#include "app/State.h"

// A run in the solo arena.
// STAND-IN
class SoloArena : public State {
    DESCRIBED(SoloArena, State)

public:
    void OnResignSucceeded() {}
};
