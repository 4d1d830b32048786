/*
 * Works out where a rectangle lies and how large it is from its parent's size and pivot, and
 * answers questions about its corners and about screen points. Setters that change anchors, pivot
 * or size delta store the value and call `Place`, which derives origin and size. Changes then run
 * down the tree through `Transform::ParentChanged`, so a parent must have its new size before its
 * children are placed. The anchored position has no part in that derivation and only marks the
 * transform as moved.
 */
#include "engine/ui/Rectangle.h"

#include <cmath>

#include "engine/SceneObject.h"
#include "engine/content/ObjectKey.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

DESCRIBE(Rectangle) {
    PROPERTIES(_anchorMin, _anchorMax, _pivot);
    FIELD_AS("size", _sizeDelta);
}

static const ObjectKey rect("rect", &Rectangle::StaticClass);

Rectangle& Rectangle::Of(const Component& component) {
    if (auto* rectangle = dynamic_cast<Rectangle*>(&component.Transform()))
        return *rectangle;
    return *component.Object().AddComponent<Rectangle>();
}

const Rectangle* Rectangle::ParentRectangle() const {
    Ref<SceneObject> parent = Object().Parent();
    return parent ? dynamic_cast<const Rectangle*>(&parent->Transform()) : nullptr;
}

// In a parent of 200 by 100 with its pivot in the middle, the corner is (-100, -50). Anchors (0,
// 0) to (1, 1) and a middle pivot give origin (0, 0); a delta of (-20, -10) gives size (180, 90).
void Rectangle::Place(bool allBelow) {
    const Rectangle* parent = ParentRectangle();
    // Without a parent rectangle the room is zero, so the anchors have no effect and the size
    // equals the delta.
    Vector2 room = parent ? parent->_size : Vector2();
    Vector2 corner = parent ? -room.ScaledBy(parent->_pivot) : Vector2();
    Vector2 anchors = _anchorMax - _anchorMin;

    Vector3 origin(corner + room.ScaledBy(_anchorMin + anchors.ScaledBy(_pivot)));
    if (origin != _origin) {
        _origin = origin;
        MarkMoved();
    }
    Vector2 size = room.ScaledBy(anchors) + _sizeDelta;
    // Children measure from this pivot, so a new pivot shifts them even at the same size. Both
    // comparisons need the old values, before they are overwritten.
    bool isResized = size != _size, hasOtherCorners = isResized || _pivot != _placedPivot;
    _size = size;
    _placedPivot = _pivot;
    if (isResized)
        Layout::Resized(*this);
    // The base hands it on to the children, which place themselves anew.
    if (hasOtherCorners || allBelow)
        Transform::ParentChanged();
}

void Rectangle::ParentChanged() {
    Place(true);
    Object().ForEachEnabled<Graphic>([](Graphic& graphic) { graphic.FindCanvas(); });
}

void Rectangle::ChildrenChanged() {
    Layout::MarkDirty(Object());
}

void Rectangle::FieldsWritten() {
    Place();
    // `Place` marks a move only when the origin changes, but the position may have been written
    // too.
    MarkMoved();
}

void Rectangle::SetAnchors(Vector2 min, Vector2 max) {
    if (min == _anchorMin && max == _anchorMax)
        return;
    _anchorMin = min;
    _anchorMax = max;
    Place();
}

void Rectangle::SetPivot(Vector2 pivot) {
    if (pivot == _pivot)
        return;
    _pivot = pivot;
    Place();
}

void Rectangle::SetAnchoredPosition3D(const Vector3& position) {
    if (position == _position)
        return;
    _position = position;
    MarkMoved();
}

void Rectangle::SetSizeDelta(Vector2 delta) {
    if (delta == _sizeDelta)
        return;
    _sizeDelta = delta;
    Place();
}

void Rectangle::SetOffsets(Vector2 min, Vector2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min).ScaledBy(_pivot));
}

void Rectangle::SetSize(Vector2 size) {
    // The bracket is the space between the anchors: with size 180 and delta -20 it is 200, so
    // asking for 150 sets the delta to -50.
    SetSizeDelta(size - (_size - _sizeDelta));
}

void Rectangle::SetSize(Axis axis, float size) {
    Vector2 both = _size;
    Along(both, axis) = size;
    SetSize(both);
}

void Rectangle::SetInsetAndSize(RectangleEdge edge, float inset, float size) {
    Axis axis = edge == RectangleEdge::Left || edge == RectangleEdge::Right ? Axis::Horizontal : Axis::Vertical;
    bool isFarEdge = edge == RectangleEdge::Right || edge == RectangleEdge::Top;
    float pivot = Along(_pivot, axis);
    // With both anchors on one edge the space between them is zero, so the delta is the size
    // itself.
    Along(_anchorMin, axis) = Along(_anchorMax, axis) = isFarEdge ? 1 : 0;
    Along(_sizeDelta, axis) = size;
    Place();

    Vector2 position = AnchoredPosition();
    // The position is that of the pivot: inset 10, size 50 and pivot 0.5 give 35 from the left
    // edge, -35 from the right.
    Along(position, axis) = isFarEdge ? -inset - size * (1 - pivot) : inset + size * pivot;
    SetAnchoredPosition(position);
}

void Rectangle::Fill() {
    SetAnchors({0, 0}, {1, 1});
    SetOffsets({}, {});
}

Rect Rectangle::Area() const {
    return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y};
}

std::array<Vector3, 4> Rectangle::WorldCorners() const {
    const Matrix4& world = WorldMatrix();
    Vector3 corner = world.TransformPoint(Vector3(Area().Min()));
    Vector3 right = world.TransformDirection({_size.x, 0}), up = world.TransformDirection({0, _size.y});
    return {corner, corner + up, corner + up + right, corner + right};
}

std::optional<Vector3> Rectangle::ScreenToWorld(Vector2 screen, const Camera* camera) const {
    Ray ray = camera ? camera->ScreenToRay(screen) : Ray{Vector3(screen), Vector3::Forward};
    float approach = Dot(ray.Direction, Forward());
    // A ray that runs along the plane never meets it, and the division below would blow up.
    if (std::abs(approach) < 1e-6f)
        return std::nullopt;
    float distance = Dot(Position() - ray.Origin, Forward()) / approach;
    // A negative distance lies behind the camera. Without one the ray only marks a line through
    // the point, so the plane may lie on either side.
    return distance >= 0 || !camera ? std::optional(ray.At(distance)) : std::nullopt;
}

std::optional<Vector2> Rectangle::ScreenToLocal(Vector2 screen, const Camera* camera) const {
    auto world = ScreenToWorld(screen, camera);
    return world ? std::optional(static_cast<Vector2>(ToLocal(*world))) : std::nullopt;
}

bool Rectangle::ContainsScreenPoint(Vector2 screen, const Camera* camera) const {
    auto point = ScreenToLocal(screen, camera);
    return point && Area().Contains(*point);
}
