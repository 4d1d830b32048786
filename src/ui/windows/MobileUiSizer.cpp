/*
 * Gives an object the local scale `scale` when it is created under a phone layout or with the
 * debug switch on. The scale it had before is kept for squarish screens and for reverting.
 */
#include "ui/windows/MobileUiSizer.h"

#include "ui/PlatformUtils.h"

ClassWide<bool> MobileUiSizer::debugForceMobile;

DESCRIBE(MobileUiSizer, scale, IgnoreSquareAspect);

static bool Enlarges() {
    return *MobileUiSizer::debugForceMobile || PlatformUtils::IsMobileLayout();
}

void MobileUiSizer::Created() {
    // Must come before UpdateScale, or the enlarged scale would be taken for the original one.
    _awakeScale = Transform().LocalScale();
    UpdateScale();
}

void MobileUiSizer::Enabled() {
    // Without the switch no routine runs, and the scale changes only through calls.
    if (*debugForceMobile)
        StartRoutine(FollowScale());
}

void MobileUiSizer::UpdateScale() {
    if (Enlarges())
        ApplyScale();
}

void MobileUiSizer::ApplyScale() {
    if (IgnoreSquareAspect && PlatformUtils::IsAspectSquarish()) {
        Transform().SetLocalScale(_awakeScale);
        return;
    }
    Transform().SetLocalScale({scale, scale, 1});
    _lastScale = scale;
}

void MobileUiSizer::RevertToDefaultScale() {
    Transform().SetLocalScale({_awakeScale.x, _awakeScale.y, 1});
    _lastScale = _awakeScale.x;
}

float MobileUiSizer::GetActiveScale() const {
    return Enlarges() ? scale : 1;
}

Routine MobileUiSizer::FollowScale() {
    while (true) {
        if (scale != _lastScale)
            ApplyScale();
        co_await NextFrame();
    }
}
