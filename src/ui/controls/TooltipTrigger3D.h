#pragma once

#include "engine/input/Collider.h"
#include "ui/controls/ITooltipTrigger.h"
#include "ui/input/QuorrinEvents.h"

// Explains a thing in the world, which needs a collider.
class TooltipTrigger3D : public Component,
                         public ITooltipTrigger,
                         public MouseHandler,
                         public DeselectHandler,
                         public SubmitHandler,
                         public IInspectChangeHandler {
    DESCRIBED(TooltipTrigger3D, Component)

public:
    void SetAnchorMeshRenderer(Ref<MeshRenderer> anchor) { TooltipSettings.anchorMeshRenderer = anchor; }
    // With true, the tooltip has no text yet: `OnTooltipShow` brings it.
    void SetIsDynamicTooltipText(bool isDynamic) { _isDynamicTooltipText = isDynamic; }

    void Fire(bool instant) override;
    void UnFire() override;

    // Comes in each frame, so the tooltip also appears again after a press that took it away.
    void OnMouseOver() override;
    void OnMouseExit() override { UnFire(); }
    void OnMouseDown() override { UnFire(); }
    void OnDeselect(UiEvent&) override { UnFire(); }
    void OnSubmit(UiEvent&) override { UnFire(); }
    void OnInspectChange(InspectEventData& event) override { event.IsInspecting ? Fire(true) : UnFire(); }

private:
    void Created() override;
    void Disabled() override { _isTriggerd = false; }

    bool _isTriggerd = false;
    bool _isDynamicTooltipText = false;
};
