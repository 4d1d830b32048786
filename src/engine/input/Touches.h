#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/Math.h"

ENUM(TouchPhase, uint8_t, Began, Moved, Still, Ended, Cancelled);

struct Touch {
    int Finger = 0;
    // In pixels from the lower left of the screen.
    Vector2 Position;
    Vector2 Movement;
    TouchPhase Phase = TouchPhase::Began;
};

// Fingers on the screen, the first one first. One that was lifted in this frame is still among them.
namespace Touches {

const std::vector<Touch>& All();
inline int Count() {
    return static_cast<int>(All().size());
}

// Unless several are allowed, a finger that comes while another is down is ignored.
void AllowSeveral(bool areAllowed);

// From the next press on, a finger is the mouse and no touch.
void ActAsMouse(bool doThey);

}  // namespace Touches
