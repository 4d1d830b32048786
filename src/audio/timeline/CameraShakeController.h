/*
 * Offers one shared controller that shakes the camera through an animator.
 */
#pragma once

#include "base/Enum.h"
#include "engine/Singleton.h"

ENUM(CameraShakeType, int32_t, Light, Medium, Heavy, Medium_Heavy, Death);

// Shakes the camera of the board.
class CameraShakeController : public Singleton<CameraShakeController> {
    DESCRIBED(CameraShakeController, Component)

public:
    void Play(CameraShakeType type);

private:
    // May be empty; `Play` then does nothing.
    Ref<Animator> _cameraAnimator;
};
