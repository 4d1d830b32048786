#pragma once

#include <cstdint>
#include <span>

#include "base/Math.h"

class Camera;
class DrawBatches;

// What a list is drawn for: a camera's place and matrices at this moment, or the screen itself.
struct DrawView {
    const Camera* ForCamera = nullptr;
    Matrix4 ViewProjection;
    Vector3 Position;
    Vector3 Forward{0, 0, 1};
    // In pixels.
    Vector2 Size;
    uint32_t LayerMask = ~0u;
    // Nothing looks smaller when it is farther away.
    bool IsFlat = true;
    bool SortsByDepth = true;
    // Only depth counts: everything hides what lies behind it.
    bool IsShadow = false;
    // What the DrawList for this view holds, as long as that list lives.
    mutable DrawBatches* Collected = nullptr;

    static DrawView Of(const Camera& camera);
    // One unit is one pixel, from the lower left.
    static DrawView OfScreen(Vector2 size);

    // Along a direction, just large enough for a part of the world.
    static DrawView OfShadows(const Vector3& direction, const Bounds& world, Vector2 size);

    float DepthOf(const Vector3& point) const { return Dot(point - Position, Forward); }
    // How many pixels a unit of length covers on a plane, along its two axes; 0 for a point that is not before the
    // camera. `step` is a length on the plane that is small on the screen.
    Vector2 PixelsPerUnit(const Matrix4& plane, Vector2 point, float step) const;
    // Pixels from the lower left.
    Vector2 OnScreen(const Vector3& point) const;
    // False only when all points lie beyond one edge of the picture.
    bool MaySee(std::span<const Vector3> points) const;
};
