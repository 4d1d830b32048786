#pragma once

#include "app/State.h"

// A run in the versus arena.
// STAND-IN
class VersusArena : public State {
    DESCRIBED(VersusArena, State)

public:
    void OnResignSucceeded() {}
};
