/*
 * Starts a growth and a fade together when it is enabled. The end of the fade deactivates the
 * object, so activating it again plays the flash from the start.
 */
#include "match/hud/HudFlash.h"

#include "engine/SceneObject.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasGroup.h"

DESCRIBE(HudFlash, _seconds, _growsTo, _pulses);

void HudFlash::Enabled() {
    constexpr float DimmestPulse = 0.35f;
    Tween::Scale(Transform(), {_growsTo, _growsTo, 1},
                 {.From = Vector3(1, 1, 1), .Seconds = _seconds, .Curve = Curve::EaseOut, .GoesBackAndForth = _pulses});
    Tween::Alpha(*GetComponent<CanvasGroup>(), _pulses ? DimmestPulse : 0,
                 {.From = 1, .Seconds = _seconds, .Curve = Curve::EaseIn, .GoesBackAndForth = _pulses, .OnEnd = [this] {
                      Object().SetActive(false);
                  }});
}

void HudFlash::Disabled() {
    // A flash that is cut short must not run on into the next one.
    Tween::StopAll(Object());
}
