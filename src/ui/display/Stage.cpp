#include "ui/display/Stage.h"

#include "engine/SceneObject.h"

DESCRIBE(Stage) {
    FIELD_AS("size", _size);
    FIELD_AS("isWhole", _isWhole);
}

void Stage::Enabled() {
    Layout::MarkDirty(Object());
}

void Stage::Arrange(Axis) {
    auto& own = Rectangle::Of(*this);
    own.Fill();
    const Vector2 room = own.Size();
    own.SetSize(_size);
    const auto [least, most] = std::minmax({room.x / _size.x, room.y / _size.y});
    const float scale = _isWhole ? least : most;
    own.SetLocalScale({scale, scale, 1});
}
