#include "match/board/effects/FxCarrier.h"

#include <algorithm>

#include "engine/SceneObject.h"

DESCRIBE(FxCarrier) {
    FIELD_AS("from", _from);
    FIELD_AS("to", _to);
    FIELD_AS("thenTo", _thenTo);
    FIELD_AS("place", _place);
    FIELD_AS("arc", _arc);
    FIELD_AS("stopsShort", _stopsShort);
    FIELD(Holder);
    FIELD_AS("turn", _turn);
    FIELD_AS("facing", _facing);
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
    way -= way.Normalized() * std::min(_stopsShort, way.Length());
    float bow = std::max(0.f, 4 * place * (1 - place));
    Transform().SetPosition(start + way * place + _arc * bow);
}
