#pragma once

#include "engine/Component.h"

// The player's level.
// STAND-IN
class ProfileProgressWidget : public Component {
    DESCRIBED(ProfileProgressWidget, Component)
};
