#pragma once

#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"

// At least one finger or one of the three main buttons, wherever it points.
inline bool IsMouseOrTouchHeld() {
    return Touches::Count() > 0 || Mouse::IsHeld(MouseButton::Left) || Mouse::IsHeld(MouseButton::Right) ||
           Mouse::IsHeld(MouseButton::Middle);
}
