#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Transform.h"

// A shape in the world that rays and the mouse can hit.
class Collider : public Component {
    DESCRIBED(Collider, Component)

public:
    // Of the shape, from its object.
    const Vector3& Centre() const { return _centre; }
    void SetCentre(const Vector3& centre) { _centre = centre; }

    virtual Bounds WorldBounds() const = 0;
    // Distance along the ray, whose direction has length 1; below 0 without a hit.
    virtual float HitBy(const Ray& ray) const = 0;

protected:
    void Enabled() override;
    void Disabled() override;

private:
    Vector3 _centre;
};

class BoxCollider : public Collider {
    DESCRIBED(BoxCollider, Collider)

public:
    const Vector3& Size() const { return _size; }
    void SetSize(const Vector3& size) { _size = size; }

    Bounds WorldBounds() const override;
    float HitBy(const Ray& ray) const override;

private:
    Vector3 _size{1, 1, 1};
};

class SphereCollider : public Collider {
    DESCRIBED(SphereCollider, Collider)

public:
    float Radius() const { return _radius; }
    void SetRadius(float radius) { _radius = radius; }

    Bounds WorldBounds() const override;
    float HitBy(const Ray& ray) const override;

private:
    float _radius = 0.5f;
};

// A rectangle without thickness in its object's x-y plane; both sides can be hit.
class FlatCollider : public Collider {
    DESCRIBED(FlatCollider, Collider)

public:
    Vector2 Size() const { return _size; }
    void SetSize(Vector2 size) { _size = size; }

    Bounds WorldBounds() const override;
    float HitBy(const Ray& ray) const override;

private:
    Vector2 _size{1, 1};
};

struct RayHit {
    Ref<::Collider> Collider;
    Vector3 Point;
    float Distance = 0;
};

namespace Colliders {

// All that the ray hits within the distance, in any order. The mask is made by Layers::MaskOf.
std::vector<RayHit> Cast(const Ray& ray, float distance, uint32_t layerMask);
// Without a collider when there is none.
RayHit CastNearest(const Ray& ray, float distance, uint32_t layerMask);

}  // namespace Colliders

// On components beside a collider: what the mouse's left button or the first finger does over it. It reaches the
// nearest collider that a camera draws, and none where the UI lies in front.
class MouseHandler {
public:
    virtual ~MouseHandler() = default;
    virtual void OnMouseEnter() {}
    // Each frame.
    virtual void OnMouseOver() {}
    virtual void OnMouseExit() {}
    virtual void OnMouseDown() {}
    // Each frame from the press to the release, also off the collider.
    virtual void OnMouseHeld() {}
    // Released over the collider that was pressed; comes before OnMouseUp.
    virtual void OnMouseClick() {}
    virtual void OnMouseUp() {}
    // In place of click and release: the press was taken from the player, as by another window.
    virtual void OnMouseCancelled() {}
};
