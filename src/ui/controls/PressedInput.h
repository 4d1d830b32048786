#pragma once

#include <algorithm>

#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"

// At least one finger or one of the three main buttons, wherever it points. A finger that was just lifted may have
// opened what asks, and does not count.
inline bool IsMouseOrTouchHeld() {
    auto isDown = [](const Touch& touch) { return touch.Phase < TouchPhase::Ended; };
    return std::ranges::any_of(Touches::All(), isDown) || Mouse::IsHeld(MouseButton::Left) ||
           Mouse::IsHeld(MouseButton::Right) || Mouse::IsHeld(MouseButton::Middle);
}
