/*
 * Sizes and scales its own rectangle whenever the layout arranges it, and asks for that each time
 * it is enabled. The scale is the same in both axes, so the drawing is never distorted.
 */
#include "ui/display/Stage.h"

#include "engine/SceneObject.h"

DESCRIBE(Stage) {
    PROPERTIES(_size, _isWhole, _widthInView);
}

void Stage::Enabled() {
    Layout::MarkDirty(Object());
}

void Stage::Arrange(Axis) {
    auto& own = Rectangle::Of(*this);
    own.Fill();
    const Vector2 room = own.Size();
    if (_size.x == 0) {
        float scale = room.y / _size.y;
        if (_widthInView > 0)
            scale = std::min(scale, room.x / _widthInView);
        // Scaled back, this size is exactly the room again.
        own.SetSize(room / scale);
        return own.SetLocalScale({scale, scale, 1});
    }
    own.SetSize(_size);
    const auto [least, most] = std::minmax({room.x / _size.x, room.y / _size.y});
    float scale = _isWhole ? least : most;
    if (_widthInView > 0) {
        scale = std::min(scale, room.x / _widthInView);
        // A size of 2340 x 1080 with 1600 in view gets the scale 0.75 in a room of 1200 x 1000. It
        // is then 810 high, and moves down by half of the missing 190.
        own.SetAnchoredPosition({0, std::min(0.0f, (_size.y * scale - room.y) / 2)});
    }
    own.SetLocalScale({scale, scale, 1});
}
