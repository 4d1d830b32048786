#pragma once

#include "base/Enum.h"
#include "base/Math.h"

ENUM(MouseButton, int32_t, Left, Right, Middle, Fourth);

// What the mouse does, wherever it points; the UI may use it at the same time. Went down and went up tell of this
// frame, and both may be true.
namespace Mouse {

// In pixels from the lower left of the screen.
Vector2 Position();
bool IsHeld(MouseButton button);
bool WentDown(MouseButton button);
bool WentUp(MouseButton button);
// Notches of the wheel in this frame; y is above 0 away from the player.
Vector2 Wheel();

}  // namespace Mouse
