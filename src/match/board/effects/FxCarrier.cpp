#include "match/board/effects/FxCarrier.h"

#include <algorithm>

DESCRIBE(FxCarrier) {
    FIELD_AS("from", _from);
    FIELD_AS("to", _to);
    FIELD_AS("place", _place);
    FIELD_AS("arc", _arc);
    FIELD_AS("stopsShort", _stopsShort);
    FIELD_AS("holder", _holder);
    FIELD_AS("turn", _turn);
    FIELD_AS("facing", _facing);
}

void FxCarrier::LateFrame() {
    if (_from && _to) {
        Vector3 way = _to->Position() - _from->Position();
        way -= way.Normalized() * std::min(_stopsShort, way.Length());
        float bow = std::max(0.f, 4 * _place * (1 - _place));
        Transform().SetPosition(_from->Position() + way * _place + _arc * bow);
    }
    if (!_holder || _turn <= 0)
        return;
    if (!_firstRotation)
        _firstRotation = _holder->LocalRotation();
    _holder->SetLocalRotation(Slerp(*_firstRotation, Quaternion::Euler(_facing), _turn));
}
