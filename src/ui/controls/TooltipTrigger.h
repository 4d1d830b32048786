/*
 * Turns pointer, selection and inspect events into two calls, one that asks for the tooltip and
 * one that hides it. The pointer asks with `instant` false, inspecting with true, and nothing is
 * asked for while the settings hold no text.
 */
#pragma once

#include "ui/controls/ITooltipTrigger.h"
#include "ui/input/QuorrinEvents.h"

// Explains the control on its object while the pointer rests on it.
class TooltipTrigger : public Component,
                       public ITooltipTrigger,
                       public PointerEnterHandler,
                       public PointerExitHandler,
                       public PointerClickHandler,
                       public DeselectHandler,
                       public SubmitHandler,
                       public IInspectChangeHandler {
    DESCRIBED(TooltipTrigger, Component)

public:
    // Replaces the control's own rectangle, which Created puts in only when no anchor is set by
    // then.
    void SetAnchorRectTransform(Ref<Rectangle> anchor) { TooltipSettings.anchorRectTransform = anchor; }

    void Fire(bool instant) override;
    void UnFire() override;

    void OnPointerEnter(PointerEvent&) override { Fire(false); }
    void OnPointerExit(PointerEvent&) override { UnFire(); }
    void OnPointerClick(PointerEvent& event) override;
    void OnDeselect(UiEvent&) override;
    void OnSubmit(UiEvent&) override { UnFire(); }
    void OnInspectChange(InspectEventData& event) override { event.IsInspecting ? Fire(true) : UnFire(); }

private:
    void Created() override;
};
