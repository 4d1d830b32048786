/*
 * Finds the screen's edge in units of the overlay each frame, and keeps the rectangle a set
 * distance inside it.
 */
#include "match/hud/KeepsToEdge.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Screen.h"
#include "engine/ui/Rectangle.h"
#include "match/board/mat/BoardCameraFit.h"

DESCRIBE(KeepsToEdge, _distance, _farthest);

void KeepsToEdge::EachFrame() {
    // Half the height of what a wide screen shows of the board, in units of the overlay.
    constexpr float HalfHeight = 560;
    const auto width = static_cast<float>(Screen::Width());
    const float aspect = std::max(width / static_cast<float>(Screen::Height()), BoardCameraFit::BoardAspect);
    const float halfWidth = HalfHeight * aspect;
    const Rect safe = Screen::SafeArea();
    // The unsafe margin goes from pixels to overlay units: 100 of 2000 pixels, at an aspect of 2
    // and so a half width of 1120, are 112 units.
    const float covered = (_distance < 0 ? width - safe.Max().x : safe.x) / width * 2 * halfWidth;
    const float x = std::min(halfWidth - covered - std::abs(_distance), _farthest);
    if (std::exchange(_shownAt, x) == x)
        return;
    Rectangle& rectangle = Rectangle::Of(*this);
    rectangle.SetAnchoredPosition({_distance < 0 ? x : -x, rectangle.AnchoredPosition().y});
}
