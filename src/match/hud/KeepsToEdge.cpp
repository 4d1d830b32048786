#include "match/hud/KeepsToEdge.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Screen.h"
#include "engine/ui/Rectangle.h"

DESCRIBE(KeepsToEdge, _distance, _farthest);

void KeepsToEdge::EachFrame() {
    // The board's camera never shows less than 16:9.
    constexpr float BoardAspect = 16.f / 9, HalfHeight = 560;
    const auto width = static_cast<float>(Screen::Width());
    const float halfWidth = HalfHeight * std::max(width / static_cast<float>(Screen::Height()), BoardAspect);
    const Rect safe = Screen::SafeArea();
    const float covered = (_distance < 0 ? width - safe.Max().x : safe.x) / width * 2 * halfWidth;
    const float x = std::min(halfWidth - covered - std::abs(_distance), _farthest);
    if (std::exchange(_shownAt, x) == x)
        return;
    Rectangle& rectangle = Rectangle::Of(*this);
    rectangle.SetAnchoredPosition({_distance < 0 ? x : -x, rectangle.AnchoredPosition().y});
}
