#pragma once

#include "app/State.h"

// Opening packs.
// STAND-IN
class PackOpenState : public State {
    DESCRIBED(PackOpenState, State)
};
