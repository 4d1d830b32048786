/*
 * Moves, turns and scales a transform frame by frame, either over a fixed duration or at a given
 * speed. The arguments carry a bit mask that says which of the three properties take part, and the
 * routine asks it in each frame.
 */
#include "match/sequences/SequenceUtils.h"

// Replaces the earlier selection. Properties with the values 0 and 2 give the mask 5, in which
// Animates finds bit 2 set and bit 1 clear.
void TransformAnimateArgs::SetMask(std::initializer_list<PropertyAnimateType> properties) {
    propertyMask = 0;
    for (PropertyAnimateType property : properties)
        propertyMask |= 1 << static_cast<int>(property);
}

bool TransformAnimateArgs::Animates(PropertyAnimateType property) const {
    return (propertyMask >> static_cast<int>(property) & 1) != 0;
}

Routine SequenceUtils::Animate(Ref<Transform> animateTransform, TransformAnimateArgs args) {
    using enum PropertyAnimateType;
    const bool isBySpeed = args.timingType == AnimateTimingType::SpeedBased;
    // By speed, an empty mask leaves nothing to time. By duration it is allowed, and the routine
    // then waits out the time.
    if (isBySpeed ? args.propertyMask == 0 : args.timingType != AnimateTimingType::DurationBased)
        co_return;

    // At speed 3, a way of 6 takes 2 seconds and a change in scale of 1.5 half a second. The
    // longest one decides when the routine ends.
    auto secondsFor = [&](PropertyAnimateType property, const Vector3& start, const Vector3& end) {
        return !isBySpeed ? args.duration : args.Animates(property) ? Distance(start, end) / args.speed : 0;
    };
    const float moving = secondsFor(Position, args.startPosition, args.endPosition);
    const float turning = secondsFor(Rotation, args.startRotation, args.endRotation);
    const float scaling = secondsFor(Scale, args.startScale, args.endScale);
    float time = 0;
    // A property that needs no time goes straight to the end of its curve, which also avoids a
    // division by zero.
    auto progress = [&](const Curve& curve, float seconds) { return curve.At(seconds > 0 ? time / seconds : 1); };
    // Ends early if the transform is gone, which may happen during the wait for the next frame.
    while (animateTransform) {
        time += GameTime::Delta();
        if (args.Animates(Position))
            animateTransform->SetPosition(
                Lerp(args.startPosition, args.endPosition, progress(args.positionCurve, moving)));
        if (args.Animates(Scale))
            animateTransform->SetLocalScale(Lerp(args.startScale, args.endScale, progress(args.scaleCurve, scaling)));
        if (args.Animates(Rotation))
            animateTransform->SetRotation(Slerp(Quaternion::Euler(args.startRotation),
                                                Quaternion::Euler(args.endRotation),
                                                progress(args.rotationCurve, turning)));
        else if (args.lookAtTarget)
            animateTransform->LookAt(args.endPosition);
        co_await NextFrame();
        if (time >= std::max({moving, turning, scaling}))
            co_return;
    }
}
