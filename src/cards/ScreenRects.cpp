/*
 * Works out which part of the screen a mesh or a UI rectangle covers, by projecting its corners
 * with the camera that draws it and taking the smallest upright rectangle around them.
 */
#include "cards/ScreenRects.h"

#include <span>

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

static Rect OnScreen(std::span<const Vector3> corners, const Camera& camera) {
    // Starts from the first corner, so the list must not be empty.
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
        // Cameras with a target of their own are passed over. The shift binds before the mask:
        // layer 5 moves bit 5 to the lowest place, where it is tested.
        if (!camera->Target() && camera->LayerMask() >> object.Layer() & 1)
            return camera;
    }
    return nullptr;
}

std::optional<Rect> ScreenRects::Of(const MeshRenderer& mesh) {
    const Vector3 a = mesh.WorldBounds().Min(), b = mesh.WorldBounds().Max();
    const Vector3 corners[] = {a, {b.x, a.y, a.z}, {a.x, b.y, a.z}, {a.x, a.y, b.z},
                               b, {a.x, b.y, b.z}, {b.x, a.y, b.z}, {b.x, b.y, a.z}};
    Ref<Camera> camera = CameraOf(mesh.Object());
    return camera ? std::optional(OnScreen(corners, *camera)) : std::nullopt;
}

Rect ScreenRects::Of(const Rectangle& rectangle) {
    return OnScreen(rectangle.WorldCorners(), *Canvas::Of(rectangle.Object())->Camera());
}

bool ScreenRects::Overlap(const Rect& a, const Rect& b) {
    // Rectangles that merely touch do not overlap: one ending at x = 10 and one beginning there
    // answer false.
    return a.x < b.Max().x && b.x < a.Max().x && a.y < b.Max().y && b.y < a.Max().y;
}
