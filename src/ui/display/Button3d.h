/*
 * Declares a component that takes the callbacks of the mouse, the selection and the gamepad and
 * offers them as events to subscribe to. One override flag holds back clicks, hovering and
 * submits, and switches the collider and the selectable along with it.
 */
#pragma once

#include "engine/input/Collider.h"
#include "engine/ui/UiEvents.h"

// Makes an object of the 3D scene a button: it needs a collider.
class Button3d : public Component,
                 public MouseHandler,
                 public SelectHandler,
                 public DeselectHandler,
                 public SubmitHandler,
                 public CancelHandler {
    DESCRIBED(Button3d, Component)

public:
    // Raised by the mouse alone; a listener that serves the gamepad too must also subscribe to
    // onGamepadSubmit.
    Event<> onClick;
    Event<> onMouseEnter;
    Event<> onMouseExit;
    // True when selected, false when deselected, even while the button is disabled.
    Event<bool> onSelectionChange;
    Event<> onGamepadSubmit;

    bool IsDisableOverride() const { return _disabledOverride; }
    void SetDisabledOverride(bool isDisabled);
    // Made when it is needed for the first time.
    Ref<Selectable> GetSelectable();

    void OnMouseEnter() override;
    void OnMouseExit() override;
    void OnMouseClick() override;
    void OnSelect(UiEvent&) override { onSelectionChange(true); }
    void OnDeselect(UiEvent&) override { onSelectionChange(false); }
    void OnSubmit(UiEvent& event) override;
    void OnCancel(UiEvent& event) override;

private:
    void Created() override;
    void Enabled() override;
    bool TakesGamepad() const;

    Ref<Collider> _collider;
    Ref<Selectable> _selectable;
    bool _disabledOverride = false;
};
