/*
 * Draws a random position, rotation and scale and applies each of them in its own coordinate type.
 * Drawing and applying are separate steps: Created does both once, and EachFrame applies the
 * stored values again for those parts that are updated constantly. New values are drawn only when
 * they have been asked for.
 */
#include "ui/display/RandomizeTransform.h"

#include "base/Random.h"

DESCRIBE(RandomizeTransform, _positionType, _rotationType, _scaleType, _positionUpdate, _rotationUpdate, _scaleUpdate,
         _minPosition, _maxPosition, _minEulerAngles, _maxEulerAngles, _minScale, _maxScale, _triggerRandomRecalculate);

// Each axis is drawn on its own, so even with equal limits on all axes a scale comes out uneven.
static Vector3 Between(const Vector3& from, const Vector3& to) {
    return {Random::Between(from.x, to.x), Random::Between(from.y, to.y), Random::Between(from.z, to.z)};
}

static Vector3 Local(RandomizeTransform::CoordinateType type, const Vector3& drawn, const Vector3& initial) {
    return type == RandomizeTransform::CoordinateType::Offset ? initial + drawn : drawn;
}

// An axis that is scaled to nothing has no world scale to reach.
static float Quotient(float value, float scale) {
    return scale == 0 ? value : value / scale;
}

void RandomizeTransform::Created() {
    // These must be read before anything is applied, since offsets count from them. Adding to the
    // current values instead would let a constant offset grow with each frame.
    _initialPosition = Transform().LocalPosition();
    _initialRotation = Transform().LocalEulerAngles();
    _initialScale = Transform().LocalScale();
    Draw();
    ApplyPosition();
    ApplyRotation();
    ApplyScale();
}

void RandomizeTransform::EachFrame() {
    // The request is cleared as it is read, so that one request leads to one draw.
    if (std::exchange(_triggerRandomRecalculate, false))
        Draw();
    // This sets the same drawn values again, which holds the object in place against other movers
    // until the next draw.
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
    if (_positionType == CoordinateType::AbsoluteWorld)
        Transform().SetPosition(_randomPosition);
    else if (_positionType != CoordinateType::Disable)
        Transform().SetLocalPosition(Local(_positionType, _randomPosition, _initialPosition));
}

void RandomizeTransform::ApplyRotation() {
    if (_rotationType == CoordinateType::AbsoluteWorld)
        Transform().SetEulerAngles(_randomRotation);
    else if (_rotationType != CoordinateType::Disable)
        Transform().SetLocalEulerAngles(Local(_rotationType, _randomRotation, _initialRotation));
}

void RandomizeTransform::ApplyScale() {
    if (_scaleType == CoordinateType::AbsoluteWorld) {
        // With its own scale at one, the world scale that is read next holds only what the parents
        // contribute. Under a parent scaled by 2, a drawn 3 becomes a local 1.5, which is 3 in the
        // world.
        Transform().SetLocalScale(Vector3::One);
        const Vector3 above = Transform().WorldScale();
        Transform().SetLocalScale(
            {Quotient(_randomScale.x, above.x), Quotient(_randomScale.y, above.y), Quotient(_randomScale.z, above.z)});
    } else if (_scaleType != CoordinateType::Disable) {
        Transform().SetLocalScale(Local(_scaleType, _randomScale, _initialScale));
    }
}
