#pragma once

#include "engine/ui/Selectable.h"

class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
    DESCRIBED(Toggle, Selectable)

public:
    Event<bool> OnValueChanged;

    bool IsOn() const { return _isOn; }
    // The group may turn others off before this one reports. The only one that is on stays so where one must be on.
    void SetOn(bool on) { Change(on, true); }
    // Raises no event, also not on others that the group turns off.
    void SetOnSilently(bool on) { Change(on, false); }

    Ref<ToggleGroup> Group() const { return _group; }
    void SetGroup(Ref<ToggleGroup> group);

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(UiEvent& event) override;

protected:
    void Enabled() override;
    void Disabled() override;

private:
    void Change(bool on, bool tells);
    void Flip();
    void ShowValue(float seconds);

    bool _isOn = false;
    // Visible while it is on.
    Ref<Graphic> _mark;
    // Active while it is on, as behind a tab.
    Ref<SceneObject> _page;
    Ref<ToggleGroup> _group;
    // For rows and tabs, which come and go: the nearest group above is theirs.
    bool _joinsGroupAbove = false;
};
