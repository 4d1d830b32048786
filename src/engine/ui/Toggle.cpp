/*
 * Switches a value on or off, shows it by a mark and a page, and keeps to the rules of a group.
 * Clicks, submits and code all end in Change, which asks the group first and tells listeners last.
 * Membership lasts from Enabled to Disabled.
 */
#include "engine/ui/Toggle.h"

#include "engine/ui/Selection.h"
#include "engine/ui/ToggleGroup.h"

DESCRIBE(Toggle) {
    FIELD_AS("on", _isOn);
    PROPERTIES(_mark, _page, _group, _joinsGroupAbove);
}

void Toggle::Change(bool on, bool tells) {
    if (_isOn == on)
        return;
    bool isInGroup = _group && _group->IsActiveAndEnabled() && IsActiveAndEnabled();
    if (isInGroup && !on && !_group->AllowsAllOff() && _group->IsLastOn(*this))
        return;
    // Must be set before the group is told: with two on, the other is no longer the last one and
    // may go off.
    _isOn = on;
    if (isInGroup && on)
        _group->WasSwitchedOn(*this, tells);
    ShowValue(Colours().FadeSeconds);
    if (tells)
        OnValueChanged(_isOn);
}

void Toggle::SetGroup(Ref<ToggleGroup> group) {
    if (_group)
        _group->Leave(*this);
    _group = group;
    if (_group && IsActiveAndEnabled())
        _group->Join(*this);
}

void Toggle::Flip() {
    if (IsUsable())
        SetOn(!_isOn);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (event.Button == MouseButton::Left)
        Flip();
}

// One that was clicked stays selected, and a later Return is for others.
void Toggle::OnSubmit(UiEvent&) {
    if (Selection::IsByKeyboard())
        Flip();
}

void Toggle::ShowValue(float seconds) {
    if (_mark)
        _mark->CrossFadeAlpha(_isOn ? 1 : 0, seconds);
    if (_page)
        _page->SetActive(_isOn);
}

void Toggle::Enabled() {
    Selectable::Enabled();
    // No fade, so the toggle appears in its final state.
    ShowValue(0);
    if (_joinsGroupAbove && !_group)
        _group = Object().GetComponentInParents<ToggleGroup>();
    if (_group)
        _group->Join(*this);
}

void Toggle::Disabled() {
    Selectable::Disabled();
    if (_group)
        _group->Leave(*this);
}
