#pragma once

#include "base/ClassWide.h"
#include "engine/SceneObject.h"

// Enlarges a part of the UI on phones.
class MobileUiSizer : public Component {
    DESCRIBED(MobileUiSizer, Component)

public:
    // For developers: everywhere as on a phone, following changes of `scale`.
    static ClassWide<bool> debugForceMobile;

    bool IgnoreSquareAspect = false;

    // What it was before anything changed it.
    const Vector3& AwakeScale() const { return _awakeScale; }
    void UpdateScale();
    void RevertToDefaultScale();
    // 1 where the layout is not that of a phone.
    float GetActiveScale() const;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override { StopAllRoutines(); }
    void ApplyScale();
    Routine FollowScale();

    float scale = 1.2f;

    float _lastScale = 0;
    Vector3 _awakeScale{1, 1, 1};
};
