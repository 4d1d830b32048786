#pragma once

#include <deque>

#include "engine/Component.h"

// Lets a dragged card or pack follow a point with some inertia, tilted the way it moves.
class CardMomentum : public Component {
    DESCRIBED(CardMomentum, Component)

public:
    void SetTarget(const Vector3& target, bool useCardBack = false);
    // Queued targets are followed one after another, one in each frame.
    void QueueTarget(const Vector3& target, bool useCardBack = false);
    // Also takes away the tilt.
    void ClearTarget();
    // The card loses speed slowly until the next target.
    void SetCoast() { _coasting = true; }

private:
    void LateFrame() override;

    float _tiltFactor = 0.3f;
    float _velocityLossPerSecond = 15;
    float _maxVelocityX = 8;
    float _maxVelocityY = 8;
    float _maxVelocityZ = 8;
    float _dragSpeedMultiplier = 1;
    // Share of the remaining way, a second.
    float _dragPositionSpeed = 15;

    Vector3 _velocity;
    Vector3 _targetPosition;
    std::deque<Vector3> _targetList;
    bool _targetSet = false;
    bool _useCardBack = false;
    bool _coasting = false;
};
