/*
 * Gives several small pointer components their behaviour; they share no state with each other. Two
 * work in each frame, one by swinging its transform and one by waiting for input, while the hover
 * figure moves only when told to.
 */
#include "ui/controls/PointerHelpers.h"

#include <cmath>
#include <numbers>

#include "engine/GameTime.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Rectangle.h"
#include "ui/controls/PressedInput.h"
#include "ui/input/GamepadInputManager.h"

DESCRIBE(ClickOrTouchTrigger) {}
DESCRIBE(SimplePointerEnterExitHandler) {}
DESCRIBE(NonDrawingRaycastTarget) {}

DESCRIBE(HangingSign) {
    FIELD(_delay);
}

DESCRIBE(HoverLift) {
    FIELD(_figure);
    FIELD(_rise);
    FIELD(_growth);
}

void HoverLift::Created() {
    _rest = _figure->AnchoredPosition();
}

void HoverLift::Disabled() {
    if (!_figure)
        return;
    // Ends the tweens first, so that they do not go on moving the figure after it has been put at
    // rest.
    Tween::StopAll(*_figure);
    _figure->SetAnchoredPosition(_rest);
    _figure->SetLocalScale(Vector3::One);
}

void HoverLift::Move(bool isUp) {
    constexpr float Seconds = 0.15f;
    // A move in the other direction may still be running, and two tweens would pull the same
    // figure to different goals.
    Tween::StopAll(*_figure);
    Tween::AnchoredPosition(*_figure, isUp ? _rest + _rise : _rest, {.Seconds = Seconds, .Curve = Curve::EaseOut});
    const float scale = isUp ? _growth : 1;
    Tween::Scale(*_figure, {scale, scale, 1}, {.Seconds = Seconds, .Curve = Curve::EaseOut});
}

void HangingSign::OnPointerDown(PointerEvent&) {
    // Starts the swing anew, as its strength and phase both follow from the time since this
    // moment.
    _pressed = GameTime::Now();
}

void HangingSign::EachFrame() {
    constexpr double Sway = 0.5, Period = 4, Swing = 2, SwingPeriod = 0.5, CalmsDown = 4;
    constexpr double Round = 2 * std::numbers::pi;
    const double sincePress = GameTime::Now() - _pressed;
    // A slow sway that never ends, shifted by _delay, plus a fast swing that dies away after a
    // press. The swing is 0 at the press itself, about 1.21 after 0.125 seconds, and at most about
    // 0.04 once a second has passed.
    const double angle = Sway * std::sin(Round * (GameTime::Now() - _delay) / Period) +
                         Swing * std::exp(-CalmsDown * sincePress) * std::sin(Round * sincePress / SwingPeriod);
    Transform().SetLocalEulerAngles({0, 0, static_cast<float>(angle)});
}

void ClickOrTouchTrigger::EachFrame() {
    if (!IsMouseOrTouchHeld() && !GamepadInputManager::Instance().GetAnyActionThisFrame())
        return;
    // First, so that the owner may enable it again.
    SetEnabled(false);
    // The component is already off here, and nothing touches it after the call, so a handler's
    // choice to enable it stands.
    OnClickOrTouch();
}
