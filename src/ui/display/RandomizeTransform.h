#pragma once

#include "base/Enum.h"
#include "engine/SceneObject.h"

// Gives its object a place, rotation and scale by chance, once or in every frame. In reserve.
class RandomizeTransform : public Component {
    DESCRIBED(RandomizeTransform, Component)

public:
    // Offsets are added to what the object had when it woke.
    NESTED_ENUM(CoordinateType, int32_t, Disable, AbsoluteLocal, AbsoluteWorld, Offset);
    NESTED_ENUM(UpdateType, int32_t, Awake, Constant);

    // Draws new values in the next frame. They are seen only where the update type is `Constant`.
    void TriggerRandomRecalculate() { _triggerRandomRecalculate = true; }

private:
    void Created() override;
    void EachFrame() override;
    void Draw();
    void ApplyPosition();
    void ApplyRotation();
    void ApplyScale();

    CoordinateType _positionType = CoordinateType::Disable;
    CoordinateType _rotationType = CoordinateType::Disable;
    CoordinateType _scaleType = CoordinateType::Disable;
    UpdateType _positionUpdate = UpdateType::Awake;
    UpdateType _rotationUpdate = UpdateType::Awake;
    UpdateType _scaleUpdate = UpdateType::Awake;
    Vector3 _minPosition, _maxPosition;
    // In degrees.
    Vector3 _minEulerAngles, _maxEulerAngles;
    Vector3 _minScale, _maxScale;
    bool _triggerRandomRecalculate = false;

    Vector3 _randomPosition, _randomRotation, _randomScale;
    Vector3 _initialPosition, _initialRotation, _initialScale;
};
