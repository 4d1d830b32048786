/*
 * Moves UI elements in three ways: a slide into place with optional scaling, an endless pulse and
 * a steady spin. The slide and the pulse are left to tweens, and the pulse goes on because the end
 * of each tween starts the next. The spin turns a little each frame.
 */
#include "ui/display/ElementAnimations.h"

#include "engine/GameTime.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Rectangle.h"

DESCRIBE(UiElementAnimation, duration, animVector, translateDelay, scaleVector, scaleDelay, curve);

void UiElementAnimation::Created() {
    // Read once at creation, because a later Enabled may find the object still on its way.
    _destinationPos = Rectangle::Of(*this).AnchoredPosition();
    // A place of (100, 0) and an animVector of (30, 0) begin the slide at (70, 0).
    _startPos = _destinationPos - animVector;
    _startScale = Transform().LocalScale();
}

void UiElementAnimation::Enabled() {
    Rectangle& rectangle = Rectangle::Of(*this);
    rectangle.SetAnchoredPosition(_startPos);
    // A tween with `From` ends all others of its target, so this one must come before the second.
    Tween::AnchoredPosition(rectangle, _destinationPos,
                            {.From = _startPos, .Seconds = duration, .Delay = translateDelay, .Curve = curve});
    if (scaleVector == Vector2())
        return;
    // Flat things keep their depth: without one the pointer would miss them.
    rectangle.SetLocalScale(Vector3(scaleVector, _startScale.z));
    // Goes without `From`, which would end the slide; the first scale is set directly instead.
    Tween::Scale(rectangle, _startScale, {.Seconds = duration, .Delay = scaleDelay, .Curve = curve});
}

DESCRIBE(UiElementPulseScaleAnimation, scale);

void UiElementPulseScaleAnimation::ScaleUp() {
    Tween::Scale(Transform(), {scale, scale, 1},
                 {.Seconds = 0.3f, .Curve = Curve::EaseInOut, .OnEnd = [this] { ScaleDown(); }});
}

void UiElementPulseScaleAnimation::ScaleDown() {
    Tween::Scale(Transform(), Vector3::One,
                 {.Seconds = 0.3f, .Curve = Curve::EaseInOut, .OnEnd = [this] { ScaleUp(); }});
}

void UiElementPulseScaleAnimation::Disabled() {
    // Must come before the reset, or a running tween would overwrite the scale and start the next
    // one.
    Tween::StopAll(Transform());
    Transform().SetLocalScale(Vector3::One);
}

DESCRIBE(UiSpin, degreesPerSecond);

void UiSpin::Enabled() {
    Transform().SetLocalRotation(Quaternion::Identity);
}

void UiSpin::EachFrame() {
    Transform().RotateAboutOwnAxis(Vector3::Forward, GameTime::Delta() * degreesPerSecond);
}
