#pragma once

#include "engine/Component.h"

// The pages of the current event.
// STAND-IN
class EventsWin : public Component {
    DESCRIBED(EventsWin, Component)

public:
    inline static bool AnimateBg = true;
};
