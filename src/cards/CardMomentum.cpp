/*
 * Moves a card toward a target with inertia and tilts it by its speed. A new target pushes the
 * velocity; LateFrame takes one queued target, slows the velocity and sets position and rotation.
 * The velocity decides the tilt and whether the card moves at all, while the step itself is a
 * share of the remaining way.
 */
#include "cards/CardMomentum.h"

#include "engine/GameTime.h"
#include "engine/Transform.h"

DESCRIBE(CardMomentum, _tiltFactor, _velocityLossPerSecond, _maxVelocityX, _maxVelocityY, _maxVelocityZ,
         _dragSpeedMultiplier, _dragPositionSpeed);

void CardMomentum::SetTarget(const Vector3& target, bool useCardBack) {
    _coasting = false;
    _targetSet = true;
    _useCardBack = useCardBack;
    _targetPosition = target;
    // The push is the whole distance to the target, limited on each axis: from rest, 20 units
    // along x become 8 with the default limit.
    Vector3 pushed = _velocity + target - Transform().Position();
    _velocity = {std::clamp(pushed.x, -_maxVelocityX, _maxVelocityX),
                 std::clamp(pushed.y, -_maxVelocityY, _maxVelocityY),
                 std::clamp(pushed.z, -_maxVelocityZ, _maxVelocityZ)};
}

void CardMomentum::QueueTarget(const Vector3& target, bool useCardBack) {
    _targetSet = true;
    _useCardBack = useCardBack;
    _targetList.push_back(target);
}

void CardMomentum::ClearTarget() {
    _targetSet = false;
    _targetList.clear();
    Transform().SetRotation(Quaternion::Identity);
}

void CardMomentum::LateFrame() {
    if (!_targetSet)
        return;
    if (!_targetList.empty()) {
        SetTarget(_targetList.front(), _useCardBack);
        _targetList.pop_front();
    }
    float speed = _velocity.Length();
    // A card that has lost its speed stays where it is, also short of its target.
    if (speed <= 0.01f)
        return;
    float seconds = GameTime::Delta();
    float slower = std::max(speed - (_coasting ? 1 : _velocityLossPerSecond) * seconds, 0.f);
    _velocity *= slower / speed;

    Vector3 axis = (Quaternion::AngleAxis(90, Vector3::Up) * _velocity).Normalized();
    // Squared below: with the defaults, speed 8 leans 2.4 and tilts by 5.76 degrees, while speed 2
    // tilts by only 0.36.
    float lean = slower * _tiltFactor;
    Quaternion tilt = axis == Vector3::Zero ? Quaternion::Identity : Quaternion::AngleAxis(lean * lean, axis);
    Transform().SetPosition(
        Lerp(Transform().Position(), _targetPosition, _dragPositionSpeed * _dragSpeedMultiplier * seconds));
    Transform().SetRotation(_useCardBack ? tilt * Quaternion::AngleAxis(180, Vector3::Forward) : tilt);
}
