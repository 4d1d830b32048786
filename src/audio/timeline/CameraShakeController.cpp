/*
 * Turns a kind of shake into the animator trigger that plays it, by a small table.
 */
#include "audio/timeline/CameraShakeController.h"

#include "engine/motion/Animator.h"

DESCRIBE(CameraShakeController, _cameraAnimator);

// A kind that isn't listed here sets no trigger, so a new one needs its own row.
static constexpr std::pair<CameraShakeType, const char*> triggers[] = {
    {CameraShakeType::Light, "Cam_Shake_Light"}, {CameraShakeType::Medium, "Cam_Shake_Medium"},
    {CameraShakeType::Heavy, "Cam_Shake_Heavy"}, {CameraShakeType::Medium_Heavy, "Cam_Shake_MediumHeavy"},
    {CameraShakeType::Death, "Cam_Shake_Death"},
};

void CameraShakeController::Play(CameraShakeType type) {
    for (auto [shake, trigger] : triggers) {
        if (shake == type && _cameraAnimator)
            _cameraAnimator->SetTrigger(trigger);
    }
}
