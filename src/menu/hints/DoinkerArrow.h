#pragma once

#include "config/modes/Doinkers.h"
#include "engine/SceneObject.h"

// Where an arrow shall point.
struct DoinkerArrowTargetData {
    DoinkerArrowTargetType TargetType = DoinkerArrowTargetType::None;
    Ref<Transform> TargetTransform;
    // The manager fills it in.
    Vector3 PositionOffset = {};
};

class DoinkerArrowCommon : public Component {
    DESCRIBED(DoinkerArrowCommon, Component)

public:
    // `None` and 0 while it is idle.
    DoinkerArrowTargetType TargetType() const { return _targetData.TargetType; }
    int32_t TargetInstanceId() const;

    virtual void UpdateTarget(const DoinkerArrowTargetData& target, DoinkerArrowDirection direction,
                              bool showInvisibleArrow);
    void Hide();

protected:
    DoinkerArrowTargetData _targetData;
    // All that is seen of the arrow.
    Ref<SceneObject> _visuals;
};

// Stands beside a rectangle of the UI, and stays there while windows slide. Unturned it points down.
class DoinkerArrow2d : public DoinkerArrowCommon {
    DESCRIBED(DoinkerArrow2d, DoinkerArrowCommon)

public:
    void UpdateTarget(const DoinkerArrowTargetData& target, DoinkerArrowDirection direction,
                      bool showInvisibleArrow) override;

private:
    void LateFrame() override;
    Vector2 PlaceBeside(const ::Transform& target, const Rectangle& layer) const;
    // Zero while all of the arrow is in sight.
    Vector2 WayOntoScreen(const Rectangle& layer) const;

    DoinkerArrowDirection _direction = DoinkerArrowDirection::Down;
    bool _isInvisible = false;
};

// Hangs on an object of the world, with its tip at the offset. Unturned it points up.
class DoinkerArrow3d : public DoinkerArrowCommon {
    DESCRIBED(DoinkerArrow3d, DoinkerArrowCommon)

public:
    void UpdateTarget(const DoinkerArrowTargetData& target, DoinkerArrowDirection direction,
                      bool showInvisibleArrow) override;

private:
    void LateFrame() override;

    Ref<::Transform> _arrowContainerTrans;
    // The arrow's size in the world for each unit between it and the camera.
    float testScaleFactor = 0.07f;
};
