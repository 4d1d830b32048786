#pragma once

#include "app/State.h"

// The player's profile.
// STAND-IN
class PlayerProfileState : public State {
    DESCRIBED(PlayerProfileState, State)
};
