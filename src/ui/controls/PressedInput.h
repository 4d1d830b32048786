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

// Also true for a quick press, which is over in the frame in which it began. For who has watched since before.
inline bool IsMouseOrTouchPressed() {
    return IsMouseOrTouchHeld() || Touches::Count() > 0 || Mouse::WentDown(MouseButton::Left) ||
           Mouse::WentDown(MouseButton::Right) || Mouse::WentDown(MouseButton::Middle);
}
