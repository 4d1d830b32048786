/*
 * Draws a sprite at its object's place in the world. Bounds and painted corners both come from
 * LocalRectangle and the same world matrix, so they cover the same area.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/SceneObject.h"
#include "engine/draw/BoundsOf.h"

DESCRIBE(SpriteRenderer) {
    PROPERTIES(_sprite, _colour);
}

Rect SpriteRenderer::LocalRectangle() const {
    if (!_sprite)
        return {};
    // 200 pixels at 100 a unit are 2 units, and a pivot of 0.5 makes them reach from -1 to 1.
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
    style.Texture = _sprite->Texture().Get();
    list.Add({CornersOf(LocalRectangle(), Transform().WorldMatrix()), _sprite->TexturePoints(), _colour}, style);
}
