#pragma once

#include <array>
#include <optional>

#include "engine/Transform.h"

ENUM(RectangleEdge, int32_t, Left, Right, Top, Bottom);
ENUM(Axis, int32_t, Horizontal, Vertical);

inline float& Along(Vector2& vector, Axis axis) {
    return axis == Axis::Horizontal ? vector.x : vector.y;
}

// Place and size of an object of the UI. It hangs between two anchors, which are fractions of the parent's rectangle:
// (0, 0) is its lower left, (1, 1) its upper right corner. The pivot is the own point that is placed there, a fraction
// of the own rectangle. Without a parent that is a rectangle, places are measured from the parent's position.
class Rectangle final : public Transform {
    DESCRIBED(Rectangle, Transform)

public:
    // The rectangle of a component's object. An object that had a plain transform gets one.
    static Rectangle& Of(const Component& component);

    Vector2 AnchorMin() const { return _anchorMin; }
    Vector2 AnchorMax() const { return _anchorMax; }
    Vector2 Pivot() const { return _pivot; }
    void SetAnchorMax(Vector2 anchor) { SetAnchors(_anchorMin, anchor); }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);

    // From the anchors' point to the pivot. This is what content writes as `position`.
    Vector2 AnchoredPosition() const { return static_cast<Vector2>(AnchoredPosition3D()); }
    const Vector3& AnchoredPosition3D() const { return _position; }
    void SetAnchoredPosition(Vector2 position) { SetAnchoredPosition3D(Vector3(position, _position.z)); }
    void SetAnchoredPosition3D(const Vector3& position);
    // How much larger this is than the space between its anchors.
    Vector2 SizeDelta() const { return _sizeDelta; }
    void SetSizeDelta(Vector2 delta);
    // From the anchors to the lower left and to the upper right corner.
    void SetOffsets(Vector2 min, Vector2 max);

    // The size that follows from all this. Setting it changes the size delta only.
    Vector2 Size() const { return _size; }
    float Size(Axis axis) const { return axis == Axis::Horizontal ? _size.x : _size.y; }
    float Width() const { return _size.x; }
    float Height() const { return _size.y; }
    void SetSize(Vector2 size);
    void SetSize(Axis axis, float size);
    // Hangs it on one edge of the parent, so far inside it and so large.
    void SetInsetAndSize(RectangleEdge edge, float inset, float size);
    // Covers the whole parent.
    void Fill();

    // In the own space, where the pivot is zero.
    Rect Area() const;
    // Bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> WorldCorners() const;

    // Where a point of the screen lies on the plane of this rectangle; none when the camera cannot see the plane there.
    // Without a camera, screen points are world points.
    std::optional<Vector3> ScreenToWorld(Vector2 screen, const Camera* camera) const;
    std::optional<Vector2> ScreenToLocal(Vector2 screen, const Camera* camera) const;
    bool ContainsScreenPoint(Vector2 screen, const Camera* camera) const;

private:
    void ParentChanged() override;
    void ChildrenChanged() override;
    void FieldsWritten() override;

    const Rectangle* ParentRectangle() const;
    // Works out size and origin anew, and those of the children when they depend on what has changed.
    void Place(bool allBelow = false);

    Vector2 _anchorMin{0.5f, 0.5f};
    Vector2 _anchorMax{0.5f, 0.5f};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _sizeDelta{100, 100};

    Vector2 _size{100, 100};
    // On which the children were placed.
    Vector2 _placedPivot{0.5f, 0.5f};
};
