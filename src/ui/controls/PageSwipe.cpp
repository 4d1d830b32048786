/*
 * Turns a finished drag into a click on one of two buttons, where a sweep to the right presses
 * _previous.
 */
#include "ui/controls/PageSwipe.h"

#include <cmath>

#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"

DESCRIBE(PageSwipe, _previous, _next);

void PageSwipe::OnEndDrag(PointerEvent& event) {
    constexpr float LeastShareOfScreen = 0.06f;
    const Vector2 way = event.Position - event.PressPosition;
    // The sweep must be long and mostly level: on a screen 1920 wide it needs 115.2 across, but
    // 160 if it also went 80 up or down.
    if (std::abs(way.x) < std::max(LeastShareOfScreen * static_cast<float>(Screen::Width()), 2 * std::abs(way.y)))
        return;
    (way.x > 0 ? _previous : _next)->Click();
}
