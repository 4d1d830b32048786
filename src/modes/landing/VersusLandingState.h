#pragma once

#include "app/State.h"

// The ways to play against other players.
// STAND-IN
class VersusLandingState : public State {
    DESCRIBED(VersusLandingState, State)

public:
    void ShowVersusCasualPlayUi() {}
};
