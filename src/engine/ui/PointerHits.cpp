#include "engine/ui/Pointer.h"

#include <algorithm>
#include <vector>

#include "base/StableSort.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasWalk.h"
#include "engine/ui/Graphic.h"

namespace {

using Corners = std::array<Vector3, 4>;

// Where a ray meets the plane of a rectangle in the world; none when it never does.
std::optional<Vector3> MeetPlane(const Ray& ray, const Corners& corners, bool isBothWays) {
    Vector3 normal = Cross(corners[1] - corners[0], corners[3] - corners[0]);
    float approach = Dot(ray.Direction, normal);
    if (approach == 0)
        return std::nullopt;
    float distance = Dot(corners[0] - ray.Origin, normal) / approach;
    return distance >= 0 || isBothWays ? std::optional(ray.At(distance)) : std::nullopt;
}

bool Contains(const Corners& corners, const Vector3& point) {
    Vector3 up = corners[1] - corners[0], right = corners[3] - corners[0], offset = point - corners[0];
    float x = Dot(offset, right), y = Dot(offset, up);
    return x >= 0 && y >= 0 && x < Dot(right, right) && y < Dot(up, up);
}

bool IsLetThrough(const SceneObject& object, Vector2 screen, const Camera* camera) {
    for (Ref<const SceneObject> above = &object; above; above = above->Parent()) {
        bool accepts = true;
        above->ForEachEnabled<HitFilter>(
            [&](HitFilter& filter) { Guarded(above->Name(), [&] { accepts &= filter.AcceptsHit(screen, camera); }); });
        if (!accepts)
            return true;
    }
    return false;
}

Ref<SceneObject> HitOn(Canvas& canvas, Vector2 screen) {
    const Camera* camera = canvas.Camera().Get();
    Ray ray = camera ? camera->ScreenToRay(screen) : Ray{Vector3(screen), Vector3::Forward};
    std::vector<SceneObject*> hits;
    auto isHit = [&](const Graphic& graphic, const std::vector<ClipArea>& clip) {
        Corners corners = graphic.Rectangle().WorldCorners();
        auto point = MeetPlane(ray, corners, !camera);
        return point && Contains(corners, *point) && std::all_of(clip.begin(), clip.end(), [&](const ClipArea& area) {
                   return Contains(area.Corners, *point);
               });
    };
    WalkCanvas(canvas.Object(), [&](const SceneObject& object, const CanvasSurroundings& around) {
        if (!around.Groups.BlocksPointer)
            return;
        object.ForEachEnabled<Graphic>([&](Graphic& graphic) {
            if (graphic.IsPointerTarget() && isHit(graphic, around.Clip))
                hits.push_back(&graphic.Object());
        });
    });
    auto hit = std::find_if(hits.rbegin(), hits.rend(),
                            [&](SceneObject* object) { return !IsLetThrough(*object, screen, camera); });
    return hit == hits.rend() ? nullptr : *hit;
}

}  // namespace

Pointer::Hit Pointer::HitAt(Vector2 screen) {
    // The last drawn first.
    std::vector<Canvas*> canvases(Canvas::All().rbegin(), Canvas::All().rend());
    auto order = [](Canvas* canvas) { return canvas->Camera() ? canvas->Camera()->Order() : 0; };
    StableSort(canvases, [&](Canvas* a, Canvas* b) {
        return order(a) != order(b) ? order(a) > order(b) : a->Distance() < b->Distance();
    });
    for (Canvas* canvas : canvases) {
        if (Ref<SceneObject> object = HitOn(*canvas, screen))
            return {object, canvas->Camera()};
    }
    return {};
}
