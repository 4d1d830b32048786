#pragma once

#include "app/State.h"

// The choice of an avatar.
// STAND-IN
class AvatarPickerState : public State {
    DESCRIBED(AvatarPickerState, State)
};
