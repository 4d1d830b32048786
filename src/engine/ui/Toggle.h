#pragma once

#include "engine/ui/Selectable.h"

class ToggleGroup;

class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(Toggle, Selectable)

public:
    Event<bool> OnValueChanged;

    bool IsOn() const { return _isOn; }
    // The group may turn others off, or this one on again, before this returns.
    void SetOn(bool on) { Change(on, true); }
    // No event for this toggle.
    void SetOnSilently(bool on) { Change(on, false); }

    Ref<ToggleGroup> Group() const { return _group; }
    void SetGroup(Ref<ToggleGroup> group);

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;

protected:
    void Enabled() override;
    void Disabled() override;
    void FieldsWritten() override;

private:
    friend class ToggleGroup;

    void Change(bool on, bool tells);
    void Flip();
    void ShowMark(float seconds);

    bool _isOn = false;
    // Visible while it is on.
    Ref<Graphic> _mark;
    Ref<ToggleGroup> _group;
};
