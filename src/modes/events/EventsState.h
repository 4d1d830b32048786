#pragma once

#include "app/State.h"

// The current event.
// STAND-IN
class EventsState : public State {
    DESCRIBED(EventsState, State)
};
