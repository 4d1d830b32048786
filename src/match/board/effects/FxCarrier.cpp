/*
 * Places an object on a bowed way between a director's anchors, late in each frame, and blends its
 * card's rotation. Anchors are read anew each time.
 */
#include "match/board/effects/FxCarrier.h"

#include <algorithm>
#include <numbers>

#include "engine/SceneObject.h"

DESCRIBE(FxCarrier) {
    PROPERTIES(_from, _to, _thenTo, _place, _arc, _stopsShort, _lean, _heading);
    FIELD(Holder);
    PROPERTIES(_turn, _facing);
}

void FxCarrier::Created() {
    _effect = Object().GetComponentInParents<VisualDirector>();
}

void FxCarrier::LateFrame() {
    Move();
    if (!Holder || _turn <= 0)
        return;
    // Kept from the first turn; blending from the current rotation would add up over the frames.
    if (!_firstRotation)
        _firstRotation = Holder->LocalRotation();
    Holder->SetLocalRotation(Slerp(*_firstRotation, Quaternion::Euler(_facing), _turn));
}

void FxCarrier::Move() {
    if (!_effect)
        return;
    // A place of 1.25 is a quarter of the second way.
    bool isOnSecondWay = _place > 1 && _thenTo != VisualDirectorPosition::Invalid;
    float place = isOnSecondWay ? _place - 1 : _place;
    Vector3 start = _effect->GetPosition(isOnSecondWay ? _to : _from);
    Vector3 way = _effect->GetPosition(isOnSecondWay ? _thenTo : _to) - start;
    Tilt(way);
    way -= way.Normalized() * std::min(_stopsShort, way.Length());
    // 0 at both ends, 0.75 at a quarter and 1 in the middle; beyond the ends it stays 0.
    float bow = std::max(0.f, 4 * place * (1 - place));
    Transform().SetPosition(start + way * place + _arc * bow);
}

// An effect that never tilts leaves the rotation to its timelines.
void FxCarrier::Tilt(const Vector3& way) {
    constexpr float Degrees = 180 / std::numbers::pi_v<float>;
    // A way without z would divide by zero below. The old flag lets the rotation be reset just
    // once.
    const bool wasTilted = std::exchange(_isTilted, (_lean != 0 || _heading != 0) && way.z != 0);
    if (_isTilted) {
        const Vector3 across = (Quaternion::AngleAxis(90, Vector3::Up) * way).Normalized();
        const float turn = _heading * std::atan(way.x / way.z) * Degrees;
        Transform().SetRotation(Quaternion::AngleAxis(_lean, across) * Quaternion::AngleAxis(turn, Vector3::Up));
    } else if (wasTilted) {
        Transform().SetRotation(Quaternion::Identity);
    }
}
