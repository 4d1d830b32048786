#include "engine/draw/SpriteRenderer.h"

#include "engine/SceneObject.h"
#include "engine/draw/BoundsOf.h"

DESCRIBE(SpriteRenderer) {
    PROPERTIES(_sprite, _colour);
}

Rect SpriteRenderer::LocalRectangle() const {
    if (!_sprite)
        return {};
    Vector2 size = _sprite->Size() / _sprite->PixelsPerUnit(), pivot = _sprite->Pivot();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

Bounds SpriteRenderer::WorldBounds() const {
    Rect rectangle = LocalRectangle();
    Bounds local{Vector3(rectangle.Centre()), {rectangle.width / 2, rectangle.height / 2}};
    return BoundsOf(local, Transform().WorldMatrix());
}

void SpriteRenderer::Paint(DrawList& list, DrawStyle style) {
    if (!_sprite)
        return;
    const Matrix4& place = Transform().WorldMatrix();
    Vector2 low = LocalRectangle().Min(), high = LocalRectangle().Max();
    style.Texture = _sprite->Texture().Get();
    list.Add({{place.TransformPoint(Vector3(low)), place.TransformPoint({low.x, high.y}),
               place.TransformPoint(Vector3(high)), place.TransformPoint({high.x, low.y})},
              _sprite->TexturePoints(),
              _colour},
             style);
}
