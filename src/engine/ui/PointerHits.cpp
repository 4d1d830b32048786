/*
 * Finds which object a screen point hits, and helps a finger that barely misses a control. HitAt
 * goes through the canvases from front to back and gives each a HitSearch, which walks down the
 * tree and stops at the first hit. TakerOf turns a hit into the object that handles the press.
 * WayToControl probes around the finger with both kinds of lookup and returns an offset, which is
 * added to the position before searching again.
 */
#include "engine/ui/Pointer.h"

#include <algorithm>
#include <vector>

#include "base/StableSort.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Scrollbar.h"
#include "engine/ui/Selectable.h"

namespace {

using Corners = std::array<Vector3, 4>;

// Where a ray meets the plane of a rectangle in the world; none when it never does.
std::optional<Vector3> MeetPlane(const Ray& ray, const Corners& corners, bool isBothWays) {
    Vector3 normal = Cross(corners[1] - corners[0], corners[3] - corners[0]);
    float approach = Dot(ray.Direction, normal);
    // The ray runs along the plane, and the division below would be by 0.
    if (approach == 0)
        return std::nullopt;
    float distance = Dot(corners[0] - ray.Origin, normal) / approach;
    // A negative distance lies behind the origin of the ray. It counts without a camera, where
    // depth says nothing about visibility.
    return distance >= 0 || isBothWays ? std::optional(ray.At(distance)) : std::nullopt;
}

bool Contains(const Corners& corners, const Vector3& point) {
    // Corner 0 is the origin, with corner 1 at the end of one side and corner 3 at the end of the
    // other.
    Vector3 up = corners[1] - corners[0], right = corners[3] - corners[0], offset = point - corners[0];
    float x = Dot(offset, right), y = Dot(offset, up);
    // Comparing with the squared side saves a division: 50 along a side of 200 gives 10000 <
    // 40000. The far edges are left out, so neighbours that share an edge are not both hit, and a
    // rectangle without area contains nothing.
    return x >= 0 && y >= 0 && x < Dot(right, right) && y < Dot(up, up);
}

// A single refusing filter, on the object or anywhere above it, is enough. The search then goes on
// with what lies behind.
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

// Looks from the front to the back, because only the first one counts.
class HitSearch {
public:
    HitSearch(const Canvas& canvas, Vector2 screen)
        : _screen(screen),
          _camera(canvas.Camera().Get()),
          _ray(_camera ? _camera->ScreenToRay(screen) : Ray{Vector3(screen), Vector3::Forward}) {}

    Ref<SceneObject> Find(SceneObject& object) {
        bool blocksPointer = true;
        object.ForEachEnabled<CanvasGroup>([&](CanvasGroup& group) { blocksPointer &= group.BlocksPointer(); });
        // Closes the whole branch, children included, before anything in it is tested.
        if (!blocksPointer)
            return nullptr;
        // Children come before the object's own graphics because they are drawn over them.
        if (Ref<SceneObject> hit = FindBelow(object))
            return hit;
        bool isHit = false;
        object.ForEachEnabled<Graphic>(
            [&](Graphic& graphic) { isHit |= graphic.IsPointerTarget() && IsHit(graphic.Rectangle().WorldCorners()); });
        return isHit && !IsLetThrough(object, _screen, _camera) ? &object : nullptr;
    }

private:
    Ref<SceneObject> FindBelow(const SceneObject& object) {
        Ref<SceneObject> hit;
        const size_t masksBefore = _masks.size();
        // Pushed for the children and taken off again before Find tests the object itself, so a
        // mask does not cut the graphic on its own object.
        object.ForEachEnabled<Mask>([&](Mask& mask) { _masks.push_back(mask.Rectangle().WorldCorners()); });
        // Later siblings are drawn over earlier ones, so the last child is asked first.
        for (int i = object.ChildCount() - 1; i >= 0 && !hit; i--) {
            if (Ref<SceneObject> child = object.Child(i); child->IsActiveSelf())
                hit = Find(*child);
        }
        _masks.resize(masksBefore);
        return hit;
    }

    bool IsHit(const Corners& corners) const {
        auto point = MeetPlane(_ray, corners, !_camera);
        // Masks are tested with the point on the graphic's plane, and the point has to lie within
        // each of them.
        return point && Contains(corners, *point) &&
               std::ranges::all_of(_masks, [&](const Corners& mask) { return Contains(mask, *point); });
    }

    Vector2 _screen;
    const Camera* _camera;
    Ray _ray;
    // The masks above the object that is looked at.
    std::vector<Corners> _masks;
};

// The layouts are made for a screen of 1920 by 1080 units.
float PixelsPerUnit() {
    // The tighter side decides: 2560 by 1080 gives min(1.33, 1) = 1.
    return std::min(static_cast<float>(Screen::Width()) / 1920, static_cast<float>(Screen::Height()) / 1080);
}

// False for the ground behind a menu, which fills the screen so that a press anywhere else closes the menu.
bool HasOwnUse(const Pointer::Hit& hit) {
    Ref<SceneObject> taker = Pointer::TakerOf(hit);
    if (!taker)
        return false;
    const Rectangle& area = Rectangle::Of(taker->Transform());
    const Vector2 end(static_cast<float>(Screen::Width() - 1), static_cast<float>(Screen::Height() - 1));
    // Two opposite corners, one pixel inside the screen, stand for the whole: on 1920 by 1080
    // these are (1, 1) and (1919, 1079). An area that contains both counts as ground.
    return !area.ContainsScreenPoint({1, 1}, hit.Camera.Get()) || !area.ContainsScreenPoint(end, hit.Camera.Get());
}

}  // namespace

Pointer::Hit Pointer::HitAt(Vector2 screen) {
    // The last drawn first.
    std::vector<Canvas*> canvases(Canvas::All().rbegin(), Canvas::All().rend());
    auto order = [](Canvas* canvas) { return canvas->Camera() ? canvas->Camera()->Order() : 0; };
    // A higher camera order comes first, then the smaller distance. The sort must be stable, so
    // that ties keep the reversed drawing order from above.
    StableSort(canvases, [&](Canvas* a, Canvas* b) {
        return order(a) != order(b) ? order(a) > order(b) : a->Distance() < b->Distance();
    });
    for (Canvas* canvas : canvases) {
        if (Ref<SceneObject> object = HitSearch(*canvas, screen).Find(canvas->Object()))
            return {object, canvas->Camera()};
    }
    return {};
}

Pointer::Hit Pointer::HitByPress(Vector2 screen, bool isFinger) {
    return HitAt(isFinger ? screen + WayToControl(screen) : screen);
}

Ref<SceneObject> Pointer::TakerOf(const Hit& hit) {
    Ref<SceneObject> taker = UiEvents::FindHandler<PointerDownHandler>(hit.Object);
    // A handler for the press goes first, even if one for clicks sits closer to the hit object.
    return taker ? taker : UiEvents::FindHandler<PointerClickHandler>(hit.Object);
}

Vector2 Pointer::WayToControl(Vector2 finger) {
    const Hit under = HitAt(finger);
    // No help where there is no UI under the finger, so touches on the scene stay where they are,
    // nor where the finger already hits something useful.
    if (!under.Object || HasOwnUse(under))
        return {};
    // The near ring is tried in full before the far one, at 12 and then 24 pixels on a 1920 by
    // 1080 screen. Within a ring the first direction that finds a control wins.
    for (float distance : {Reach() / 2, Reach()}) {
        for (Vector2 direction : {Vector2{0, 1}, Vector2{0, -1}, Vector2{1, 0}, Vector2{-1, 0}}) {
            Vector2 way = direction * distance;
            Hit near = HitAt(finger + way);
            Ref<SceneObject> object = UiEvents::FindHandler<PointerDownHandler>(near.Object);
            Ref<Selectable> control = object ? object->GetComponent<Selectable>() : nullptr;
            // Not a scrollbar: a finger that touches a list beside its bar pulls the list. Nor a control that reaches
            // below the finger, because the player sees something else that covers it there.
            if (control && control->IsInteractable() && !object->GetComponent<Scrollbar>() &&
                !Rectangle::Of(*control).ContainsScreenPoint(finger, near.Camera.Get()))
                return way;
        }
    }
    return {};
}

float Pointer::Reach() {
    return 24 * PixelsPerUnit();
}

Vector2 Pointer::PlaceOfFinger(Vector2 finger, Vector2 press) {
    // Small movements snap back to where the press began; from the drag distance on, the real
    // position counts.
    return (finger - press).Length() < DragDistance(AnyFinger) ? press : finger;
}

float Pointer::DragDistance(int finger) {
    // Fingers get 20 pixels at 1920 by 1080 and 40 at twice that size, but no less than the 10 of
    // the mouse on small screens.
    return finger == Mouse ? 10 : std::max(10.f, 20 * PixelsPerUnit());
}
