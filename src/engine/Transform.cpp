/*
 * Keeps the local place of an object and works out its place in the world from that of its
 * ancestors. Setters store local values and mark the matrices of the object and all below it as
 * old; WorldMatrix rebuilds one when it is next read, ancestors first. World setters convert into
 * the space of the parent and then go through the local ones.
 */
#include "engine/Transform.h"

#include "engine/SceneObject.h"

DESCRIBE(Transform) {
    PROPERTIES(_position, _rotation, _scale);
}

// Objects are hidden by a scale of 0; what is measured inside them stays finite.
static float Divide(float a, float b) {
    return b == 0 ? 0 : a / b;
}

static Vector3 Divide(const Vector3& a, const Vector3& b) {
    return {Divide(a.x, b.x), Divide(a.y, b.y), Divide(a.z, b.z)};
}

const Transform* Transform::Parent() const {
    const SceneObject* parent = Object()._parent;
    return parent ? parent->_transform : nullptr;
}

// Stored relative to the origin: with an origin of x = 10, a position of x = 15 is kept as 5. An
// equal value returns early, so it costs no new matrix and no new revision.
void Transform::SetLocalPosition(const Vector3& position) {
    Vector3 fromOrigin = position - _origin;
    if (_position == fromOrigin)
        return;
    _position = fromOrigin;
    MarkMoved();
}

void Transform::SetLocalRotation(const Quaternion& rotation) {
    if (_rotation == rotation)
        return;
    _rotation = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(const Vector3& scale) {
    if (_scale == scale)
        return;
    _scale = scale;
    MarkMoved();
}

Vector3 Transform::Position() const {
    const float* m = WorldMatrix().m;
    return {m[12], m[13], m[14]};
}

Quaternion Transform::Rotation() const {
    const Transform* parent = Parent();
    return parent ? parent->Rotation() * _rotation : _rotation;
}

Vector3 Transform::WorldScale() const {
    const Transform* parent = Parent();
    return parent ? parent->WorldScale().ScaledBy(_scale) : _scale;
}

void Transform::SetPosition(const Vector3& position) {
    const Transform* parent = Parent();
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Transform::SetRotation(const Quaternion& rotation) {
    const Transform* parent = Parent();
    // The length of a rotation that is worked out from others grows with each step, until nothing is left to be seen.
    SetLocalRotation((parent ? parent->Rotation().Inverse() * rotation : rotation).Normalized());
}

// The turn is multiplied on the right and so acts in the object's own axes; RotateAboutWorldAxis
// puts it on the left.
void Transform::RotateAboutOwnAxis(const Vector3& axis, float degrees) {
    SetLocalRotation((_rotation * Quaternion::AngleAxis(degrees, axis)).Normalized());
}

void Transform::RotateAboutWorldAxis(const Vector3& axis, float degrees) {
    SetRotation(Quaternion::AngleAxis(degrees, axis) * Rotation());
}

// A point at the object's own position gives no direction, and the rotation stays.
void Transform::LookAt(const Vector3& worldPoint) {
    Vector3 direction = worldPoint - Position();
    if (direction != Vector3())
        SetRotation(Quaternion::LookRotation(direction));
}

// Undoes the placements from the topmost ancestor downwards, in each one position, then rotation,
// then scale. Without rotation, x = 7 at position 1 and scale 2 becomes (7 - 1) / 2 = 3.
Vector3 Transform::ToLocal(const Vector3& worldPoint) const {
    const Transform* parent = Parent();
    Vector3 point = parent ? parent->ToLocal(worldPoint) : worldPoint;
    return Divide(_rotation.Inverse() * (point - LocalPosition()), _scale);
}

const Matrix4& Transform::WorldMatrix() const {
    if (_worldIsOld) {
        Matrix4 local = Matrix4::FromPose(LocalPosition(), _rotation, _scale);
        const Transform* parent = Parent();
        _world = parent ? parent->WorldMatrix() * local : local;
        _worldIsOld = false;
        // Counts rebuilds, not calls of setters: several moves between two reads add one. Revision
        // therefore asks for the matrix first.
        _revision++;
    }
    return _world;
}

uint32_t Transform::Revision() const {
    WorldMatrix();
    return _revision;
}

void Transform::MarkMoved() {
    // Below an old matrix all are old: a new one is only made together with those above it.
    if (_worldIsOld)
        return;
    _worldIsOld = true;
    for (SceneObject* child : Object()._children)
        child->_transform->MarkMoved();
}

// Only passes the news down. An override that does not call this one cuts off the objects below.
void Transform::ParentChanged() {
    for (SceneObject* child : Object()._children)
        child->_transform->ParentChanged();
}

// World values are read before the parent changes, as afterwards they would come from the new one.
// MarkMoved is needed for KeepLocal too, since the same local values now give another matrix. With
// KeepWorld, a world scale of 2 below a parent of scale 4 becomes a local 0.5.
void Transform::Move(Placement placement, FunctionRef<void()> changeParent) {
    Vector3 position = Position(), scale = WorldScale();
    Quaternion rotation = Rotation();
    changeParent();
    MarkMoved();
    if (placement == Placement::KeepLocal)
        return;
    SetPosition(position);
    SetRotation(rotation);
    const Transform* parent = Parent();
    SetLocalScale(parent ? Divide(scale, parent->WorldScale()) : scale);
}

// The origin is not taken over, so the copied position is measured from this object's own one.
void Transform::TakePlaceOf(const Transform& other) {
    _position = other._position;
    _rotation = other._rotation;
    _scale = other._scale;
    // Otherwise MarkMoved would stop here, and not reach what lies below.
    _worldIsOld = other._worldIsOld;
    ParentChanged();
    MarkMoved();
}
