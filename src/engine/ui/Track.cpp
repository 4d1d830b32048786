/*
 * Converts between the pointer, anchors and arrow keys on one side and shares of a track on the
 * other. A reversed direction mirrors each result, so callers reckon from the beginning.
 */
#include "engine/ui/Track.h"

#include <algorithm>

float Track::At(const PointerEvent& event) const {
    auto point = Room.ScreenToLocal(event.Position, event.PressCamera.Get());
    Rect area = Room.Area();
    float length = IsHorizontal() ? area.width : area.height;
    if (!point || length <= 0)
        return 0;
    float share = (IsHorizontal() ? point->x - area.x : point->y - area.y) / length;
    return IsReversed() ? 1 - share : share;
}

void Track::Place(Rectangle& part, float from, float to) const {
    // Mirroring swaps the ends, which keeps from below to: 0.2 to 0.5 becomes 0.5 to 0.8.
    if (IsReversed())
        from = 1 - std::exchange(to, 1 - from);
    Vector2 min = part.AnchorMin(), max = part.AnchorMax();
    (IsHorizontal() ? min.x : min.y) = from;
    (IsHorizontal() ? max.x : max.y) = to;
    part.SetAnchors(min, max);
}

int Track::StepOf(MoveDirection direction) const {
    MoveDirection forwards = IsHorizontal() ? MoveDirection::Right : MoveDirection::Up;
    MoveDirection backwards = IsHorizontal() ? MoveDirection::Left : MoveDirection::Down;
    int step = direction == forwards ? 1 : direction == backwards ? -1 : 0;
    return IsReversed() ? -step : step;
}
