#pragma once

#include "engine/SceneObject.h"

// Marks a window that covers what lies behind it.
class UiOccluder : public Component {
    DESCRIBED(UiOccluder, Component)

private:
    void Enabled() override;
    void Disabled() override;
};

// Switches its object off while a covering window lies in front of it.
class UiHideOnOcclude : public Component {
    DESCRIBED(UiHideOnOcclude, Component)

public:
    NESTED_ENUM(OccluderChangeType, int32_t, OccluderBecameActive, OccluderBecameInactive, WindowOrderChanged);
    void OnOccluderChange(OccluderChangeType change);

private:
    void FirstFrame() override;
    void Destroyed() override;
    bool IsOccluded() const;

    // The object itself, or the one above it, that lies directly on the canvas.
    Ref<SceneObject> _parentRoot;
    bool _isOccluded = false;
};
