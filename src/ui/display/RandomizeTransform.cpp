#include "ui/display/RandomizeTransform.h"

#include "base/Random.h"

DESCRIBE(RandomizeTransform, _positionType, _rotationType, _scaleType, _positionUpdate, _rotationUpdate, _scaleUpdate,
         _minPosition, _maxPosition, _minEulerAngles, _maxEulerAngles, _minScale, _maxScale, _triggerRandomRecalculate);

static Vector3 Between(const Vector3& from, const Vector3& to) {
    return {Random::Between(from.x, to.x), Random::Between(from.y, to.y), Random::Between(from.z, to.z)};
}

// An axis that is scaled to nothing has no world scale to reach.
static float Quotient(float value, float scale) {
    return scale == 0 ? value : value / scale;
}

void RandomizeTransform::Created() {
    _initialPosition = Transform().LocalPosition();
    _initialRotation = Transform().LocalEulerAngles();
    _initialScale = Transform().LocalScale();
    Draw();
    ApplyPosition();
    ApplyRotation();
    ApplyScale();
}

void RandomizeTransform::EachFrame() {
    if (std::exchange(_triggerRandomRecalculate, false))
        Draw();
    if (_positionUpdate == UpdateType::Constant)
        ApplyPosition();
    if (_rotationUpdate == UpdateType::Constant)
        ApplyRotation();
    if (_scaleUpdate == UpdateType::Constant)
        ApplyScale();
}

void RandomizeTransform::Draw() {
    _randomPosition = Between(_minPosition, _maxPosition);
    _randomRotation = Between(_minEulerAngles, _maxEulerAngles);
    _randomScale = Between(_minScale, _maxScale);
}

void RandomizeTransform::ApplyPosition() {
    switch (_positionType) {
        case CoordinateType::Disable:
            return;
        case CoordinateType::AbsoluteLocal:
            return Transform().SetLocalPosition(_randomPosition);
        case CoordinateType::AbsoluteWorld:
            return Transform().SetPosition(_randomPosition);
        case CoordinateType::Offset:
            return Transform().SetLocalPosition(_initialPosition + _randomPosition);
    }
}

void RandomizeTransform::ApplyRotation() {
    switch (_rotationType) {
        case CoordinateType::Disable:
            return;
        case CoordinateType::AbsoluteLocal:
            return Transform().SetLocalEulerAngles(_randomRotation);
        case CoordinateType::AbsoluteWorld:
            return Transform().SetEulerAngles(_randomRotation);
        case CoordinateType::Offset:
            return Transform().SetLocalEulerAngles(_initialRotation + _randomRotation);
    }
}

void RandomizeTransform::ApplyScale() {
    switch (_scaleType) {
        case CoordinateType::Disable:
            return;
        case CoordinateType::AbsoluteLocal:
            return Transform().SetLocalScale(_randomScale);
        case CoordinateType::AbsoluteWorld: {
            Transform().SetLocalScale(Vector3::One);
            Vector3 above = Transform().WorldScale();
            return Transform().SetLocalScale({Quotient(_randomScale.x, above.x), Quotient(_randomScale.y, above.y),
                                              Quotient(_randomScale.z, above.z)});
        }
        case CoordinateType::Offset:
            return Transform().SetLocalScale(_initialScale + _randomScale);
    }
}
