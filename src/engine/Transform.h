#pragma once

#include "base/FunctionRef.h"
#include "base/Math.h"
#include "engine/Component.h"

// What stays the same when an object gets another parent.
enum class Placement { KeepWorld, KeepLocal };

// Place of a scene object in the world. Every object has exactly one; objects of the UI have a `Rectangle` instead.
class Transform : public Component {
    DESCRIBED(Transform, Component)

public:
    Vector3 LocalPosition() const { return _origin + _position; }
    const Quaternion& LocalRotation() const { return _rotation; }
    const Vector3& LocalScale() const { return _scale; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);

    Vector3 Position() const;
    Quaternion Rotation() const;
    // Per axis. Only nearly right below a rotated ancestor whose scale differs between the axes.
    Vector3 WorldScale() const;
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);

    // Degrees, read back as 0 to 360.
    Vector3 LocalEulerAngles() const { return LocalRotation().EulerAngles(); }
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetLocalEulerAngles(const Vector3& degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetEulerAngles(const Vector3& degrees) { SetRotation(Quaternion::Euler(degrees)); }

    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }

    void Translate(const Vector3& worldOffset) { SetPosition(Position() + worldOffset); }
    void RotateAboutOwnAxis(const Vector3& axis, float degrees);
    void RotateAboutWorldAxis(const Vector3& axis, float degrees);
    void LookAt(const Vector3& worldPoint);

    Vector3 ToWorld(const Vector3& localPoint) const { return WorldMatrix().TransformPoint(localPoint); }
    Vector3 ToLocal(const Vector3& worldPoint) const;
    const Matrix4& WorldMatrix() const;

    // Grows with every change of the world matrix, so that users can tell cheaply whether anything moved.
    uint32_t Revision() const;

protected:
    // Marks the world matrices of this object and of all below it as old.
    void MarkMoved();
    void FieldsWritten() override { MarkMoved(); }
    // This object or one above it came below another parent.
    virtual void ParentChanged();
    // Children came, went, changed places, or were switched on or off.
    virtual void ChildrenChanged() {}

    // The local position is measured from here. Only rectangles of the UI move their origin.
    Vector3 _origin;
    Vector3 _position;

private:
    friend class SceneObject;

    const Transform* Parent() const;
    void Move(Placement placement, FunctionRef<void()> changeParent);
    void TakePlaceOf(const Transform& other);

    Quaternion _rotation;
    Vector3 _scale{1, 1, 1};

    mutable Matrix4 _world;
    mutable bool _worldIsOld = true;
    mutable uint32_t _revision = 1;
};
