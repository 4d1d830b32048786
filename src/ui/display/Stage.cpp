#include "ui/display/Stage.h"

#include "engine/SceneObject.h"

DESCRIBE(Stage) {
    FIELD_AS("size", _size);
}

void Stage::Enabled() {
    Layout::MarkDirty(Object());
}

void Stage::Arrange(Axis) {
    auto& own = Rectangle::Of(*this);
    own.Fill();
    const Vector2 room = own.Size();
    own.SetSize(_size);
    const float scale = std::max(room.x / _size.x, room.y / _size.y);
    own.SetLocalScale({scale, scale, 1});
}
