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
    if (!_firstRotation)
        _firstRotation = Holder->LocalRotation();
    Holder->SetLocalRotation(Slerp(*_firstRotation, Quaternion::Euler(_facing), _turn));
}

void FxCarrier::Move() {
    if (!_effect)
        return;
    bool isOnSecondWay = _place > 1 && _thenTo != VisualDirectorPosition::Invalid;
    float place = isOnSecondWay ? _place - 1 : _place;
    Vector3 start = _effect->GetPosition(isOnSecondWay ? _to : _from);
    Vector3 way = _effect->GetPosition(isOnSecondWay ? _thenTo : _to) - start;
    const bool isTilted = (_lean != 0 || _heading != 0) && way.z != 0;
    if (std::exchange(_isTilted, isTilted) || isTilted) {
        constexpr float Degrees = 180 / std::numbers::pi_v<float>;
        const Vector3 across = (Quaternion::AngleAxis(90, Vector3::Up) * way).Normalized();
        Transform().SetRotation(
            Quaternion::AngleAxis(_lean, across) *
            Quaternion::AngleAxis(_heading * std::atan(way.x / (way.z != 0 ? way.z : 1)) * Degrees, Vector3::Up));
    }
    way -= way.Normalized() * std::min(_stopsShort, way.Length());
    float bow = std::max(0.f, 4 * place * (1 - place));
    Transform().SetPosition(start + way * place + _arc * bow);
}
