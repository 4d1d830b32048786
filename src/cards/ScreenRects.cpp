#include "cards/ScreenRects.h"

#include <span>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

static Rect OnScreen(std::span<const Vector3> corners, const Camera& camera) {
    Vector2 least(camera.WorldToScreen(corners.front()));
    Vector2 most = least;
    for (const Vector3& corner : corners) {
        Vector3 point = camera.WorldToScreen(corner);
        least = {std::min(least.x, point.x), std::min(least.y, point.y)};
        most = {std::max(most.x, point.x), std::max(most.y, point.y)};
    }
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

// Cards change between the layers of several cameras.
Ref<Camera> ScreenRects::CameraOf(const SceneObject& object) {
    for (const Ref<Camera>& camera : Camera::All()) {
        if (!camera->Target() && camera->LayerMask() >> object.Layer() & 1)
            return camera;
    }
    return nullptr;
}

std::optional<Rect> ScreenRects::Of(const MeshRenderer& mesh) {
    Bounds bounds = mesh.WorldBounds();
    std::array<Vector3, 8> corners;
    for (size_t i = 0; i < corners.size(); i++) {
        const Vector3& e = bounds.Extents;
        corners[i] = bounds.Centre + Vector3(i & 1 ? e.x : -e.x, i & 2 ? e.y : -e.y, i & 4 ? e.z : -e.z);
    }
    Ref<Camera> camera = CameraOf(mesh.Object());
    return camera ? std::optional(OnScreen(corners, *camera)) : std::nullopt;
}

Rect ScreenRects::Of(const Rectangle& rectangle) {
    return OnScreen(rectangle.WorldCorners(), *Canvas::Of(rectangle.Object())->Camera());
}

bool ScreenRects::Overlap(const Rect& a, const Rect& b) {
    return a.x < b.Max().x && b.x < a.Max().x && a.y < b.Max().y && b.y < a.Max().y;
}
