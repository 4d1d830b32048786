/*
 * Derives one side of a rectangle from the other, or fits both into the parent, by a ratio of
 * width to height.
 */
#include "engine/ui/AspectFitter.h"

DESCRIBE(AspectFitter) {
    PROPERTIES(_mode, _ratio);
}

void AspectFitter::Arrange(Axis axis) {
    if (_mode == AspectMode::None || _ratio <= 0)
        return;
    auto& own = Rectangle::Of(*this);
    if (_mode == AspectMode::WidthControlsHeight || _mode == AspectMode::HeightControlsWidth) {
        // Widths are final once heights are arranged.
        if (axis == Axis::Vertical && _mode == AspectMode::WidthControlsHeight)
            own.SetSize(Axis::Vertical, own.Width() / _ratio);
        else if (axis == Axis::Vertical)
            own.SetSize(Axis::Horizontal, own.Height() * _ratio);
        return;
    }
    own.Fill();
    Vector2 room = own.Size();
    // In a room of 200 by 100 with a ratio of 1, FitInParent goes by the height and gives 100 by
    // 100, while EnvelopeParent goes by the width and gives 200 by 200.
    bool goesByHeight = (room.y * _ratio < room.x) == (_mode == AspectMode::FitInParent);
    own.SetSize(goesByHeight ? Vector2{room.y * _ratio, room.y} : Vector2{room.x, room.x / _ratio});
}
