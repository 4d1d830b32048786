#include "match/sequences/SequenceUtils.h"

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
    if (isBySpeed ? args.propertyMask == 0 : args.timingType != AnimateTimingType::DurationBased)
        co_return;

    float time = 0;
    for (bool isOver = false; !isOver && animateTransform;) {
        time += GameTime::Delta();
        isOver = isBySpeed || time >= args.duration;
        auto progress = [&](const Vector3& start, const Vector3& end, const Curve& curve) {
            const float whole = isBySpeed ? Distance(start, end) : args.duration;
            const float share = whole > 0 ? (isBySpeed ? time * args.speed : time) / whole : 1;
            isOver &= share >= 1;
            return curve.At(share);
        };
        if (args.Animates(Position))
            animateTransform->SetPosition(Lerp(args.startPosition, args.endPosition,
                                               progress(args.startPosition, args.endPosition, args.positionCurve)));
        if (args.Animates(Scale))
            animateTransform->SetLocalScale(
                Lerp(args.startScale, args.endScale, progress(args.startScale, args.endScale, args.scaleCurve)));
        if (args.Animates(Rotation))
            animateTransform->SetRotation(Slerp(Quaternion::Euler(args.startRotation),
                                                Quaternion::Euler(args.endRotation),
                                                progress(args.startRotation, args.endRotation, args.rotationCurve)));
        else if (args.lookAtTarget)
            animateTransform->LookAt(args.endPosition);
        co_await NextFrame();
    }
}
