#include "match/hud/KeepsToEdge.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Screen.h"
#include "engine/ui/Rectangle.h"

DESCRIBE(KeepsToEdge, _distance, _farthest);

void KeepsToEdge::EachFrame() {
    // The board's camera never shows less than 16:9. Wide phones have a notch or round corners.
    constexpr float BoardAspect = 16.f / 9, WithNotch = 2, Notch = 72, HalfHeight = 560;
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
    if (std::exchange(_shownFor, aspect) == aspect)
        return;
    const float edge = (HalfHeight * std::max(aspect, BoardAspect)) - (aspect > WithNotch ? Notch : 0);
    const float x = std::min(edge - std::abs(_distance), _farthest);
    Rectangle& rectangle = Rectangle::Of(*this);
    rectangle.SetAnchoredPosition({_distance < 0 ? x : -x, rectangle.AnchoredPosition().y});
}
