#pragma once

#include "app/State.h"

// The store.
// STAND-IN
class StoreState : public State {
    DESCRIBED(StoreState, State)
};
