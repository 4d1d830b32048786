/*
 * Keeps a list of the enabled colliders and finds which of them a ray hits. Cast filters the list
 * by layer and asks each collider's HitBy for a distance; CastNearest picks the smallest. Boxes
 * and flat shapes are tested in their object's own space, where their sides follow the axes, and
 * spheres in the world.
 */
#include "engine/input/Collider.h"

#include <algorithm>
#include <cmath>

#include "engine/SceneObject.h"
#include "engine/draw/Layers.h"

DESCRIBE(Collider) {
    PROPERTY(_centre);
}
DESCRIBE(BoxCollider) {
    PROPERTY(_size);
}
DESCRIBE(SphereCollider) {
    PROPERTY(_radius);
}
DESCRIBE(FlatCollider) {
    PROPERTY(_size);
}

namespace {

constexpr float NoHit = -1;

// Plain pointers that own nothing: Enabled adds a collider and Disabled must take it out before it
// is gone.
std::vector<Collider*> active;

// Distances along the ray stay what they are in the world.
Ray ToLocal(const Transform& transform, const Ray& ray) {
    // The direction is not brought back to length 1. Under a scale of 2 it has length 0.5, so a
    // side 4 away in the world is 2 away here, and 2 / 0.5 gives 4 again.
    Matrix4 toLocal = transform.WorldMatrix().Inverse();
    return {toLocal.TransformPoint(ray.Origin), toLocal.TransformDirection(ray.Direction)};
}

// On each axis the ray is between the two sides from near to far; it is inside the box from the
// latest near to the earliest far. From z = -5 along z, a box of size 2 at the origin gives 4 and
// 6, so the answer is 4.
float HitBox(const Ray& ray, const Vector3& centre, const Vector3& size) {
    float enter = -INFINITY, leave = INFINITY;
    for (float Vector3::* axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        float offset = centre.*axis - ray.Origin.*axis, half = std::abs(size.*axis) / 2;
        float speed = ray.Direction.*axis;
        // Parallel to these sides, the ray is between them all the way or not at all. Dividing by
        // 0 could also give NaN.
        if (speed == 0) {
            if (std::abs(offset) > half)
                return NoHit;
            continue;
        }
        // Without the inner braces the pair would refer to numbers that are gone.
        const auto [near, far] = std::minmax({(offset - half) / speed, (offset + half) / speed});
        enter = std::max(enter, near);
        leave = std::min(leave, far);
    }
    // Equal numbers count, or a shape without thickness could not be hit head-on. A direction of
    // zero leaves enter at -INFINITY and hits nothing.
    return enter <= leave && enter > -INFINITY ? enter : NoHit;
}

// Adds up how far each turned half edge reaches along the world's axes. A square of size 2 turned
// by 45 degrees about z reaches 0.71 + 0.71 = 1.41 in x and y.
Bounds BoundsAround(const Transform& transform, const Vector3& centre, const Vector3& size) {
    const Matrix4& world = transform.WorldMatrix();
    Vector3 extents;
    for (const Vector3& half : {Vector3(size.x / 2, 0), Vector3(0, size.y / 2), Vector3(0, 0, size.z / 2)}) {
        Vector3 side = world.TransformDirection(half);
        extents += {std::abs(side.x), std::abs(side.y), std::abs(side.z)};
    }
    return {world.TransformPoint(centre), extents};
}

}  // namespace

void Collider::Enabled() {
    active.push_back(this);
}

void Collider::Disabled() {
    std::erase(active, this);
}

Bounds BoxCollider::WorldBounds() const {
    return BoundsAround(Transform(), Centre(), _size);
}

float BoxCollider::HitBy(const Ray& ray) const {
    return HitBox(ToLocal(Transform(), ray), Centre(), _size);
}

Bounds FlatCollider::WorldBounds() const {
    return BoundsAround(Transform(), Centre(), Vector3(_size));
}

float FlatCollider::HitBy(const Ray& ray) const {
    return HitBox(ToLocal(Transform(), ray), Centre(), Vector3(_size));
}

// Uneven scales make no egg of it: the largest one counts.
Bounds SphereCollider::WorldBounds() const {
    Vector3 scale = Transform().WorldScale();
    float radius = _radius * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    return {Transform().ToWorld(Centre()), {radius, radius, radius}};
}

float SphereCollider::HitBy(const Ray& ray) const {
    Bounds bounds = WorldBounds();
    Vector3 toCentre = bounds.Centre - ray.Origin;
    float radius = bounds.Extents.x, along = Dot(toCentre, ray.Direction);
    // Pythagoras: with the centre 10 along and 3 aside and a radius of 5, this is 25 - (109 - 100)
    // = 16, so the hit is at 10 - 4 = 6. Below 0 the ray passes by.
    float halfChordSquared = radius * radius - (Dot(toCentre, toCentre) - along * along);
    return halfChordSquared >= 0 ? along - std::sqrt(halfChordSquared) : NoHit;
}

// A ray that starts inside of a collider leaves it without a hit.
std::vector<RayHit> Colliders::Cast(const Ray& ray, float distance, uint32_t layerMask) {
    std::vector<RayHit> hits;
    for (Collider* collider : active) {
        if (collider->IsDestroyed() || !(layerMask & Layers::MaskOf({collider->Object().Layer()})))
            continue;
        float hit = collider->HitBy(ray);
        // Drops NoHit as well as shapes that lie behind the ray's origin.
        if (hit >= 0 && hit <= distance)
            hits.push_back({collider, ray.At(hit), hit});
    }
    return hits;
}

RayHit Colliders::CastNearest(const Ray& ray, float distance, uint32_t layerMask) {
    auto hits = Cast(ray, distance, layerMask);
    auto nearest = std::min_element(hits.begin(), hits.end(),
                                    [](const RayHit& a, const RayHit& b) { return a.Distance < b.Distance; });
    // Without hits, min_element gives the end, which must not be read.
    return nearest == hits.end() ? RayHit() : *nearest;
}
