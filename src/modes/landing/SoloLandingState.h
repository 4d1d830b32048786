#pragma once

#include "app/State.h"

// The ways to play against the computer.
// STAND-IN
class SoloLandingState : public State {
    DESCRIBED(SoloLandingState, State)
};
