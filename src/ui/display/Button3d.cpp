/*
 * Turns mouse, selection and gamepad callbacks on a 3D object into events of its own. The override
 * flag silences mouse, submit and cancel; the latter two also need the gamepad to be switched on
 * in the settings. Selection changes are reported regardless of both.
 */
#include "ui/display/Button3d.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Selection.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(Button3d) {}

void Button3d::Created() {
    _collider = GetComponent<Collider>();
    // A button that was disabled before its creation must not have its collider switched on here.
    if (_collider && !_disabledOverride)
        _collider->SetEnabled(true);
}

void Button3d::Enabled() {
    // The selection may rest on this object already, and then no OnSelect need follow to tell the
    // listeners.
    if (Selection::Current() == &Object())
        onSelectionChange(true);
}

void Button3d::SetDisabledOverride(bool isDisabled) {
    _disabledOverride = isDisabled;
    GetSelectable()->SetInteractable(!isDisabled);
    // Ends every tween of the transform, also when the button is enabled again.
    Tween::StopAll(Transform());
    if (_collider)
        _collider->SetEnabled(!isDisabled);
}

Ref<Selectable> Button3d::GetSelectable() {
    if (!_selectable)
        _selectable = GetComponent<Selectable>();
    if (!_selectable)
        _selectable = Object().AddComponent<Selectable>();
    return _selectable;
}

// --- Mouse ---

void Button3d::OnMouseEnter() {
    if (!_disabledOverride)
        onMouseEnter();
}

void Button3d::OnMouseExit() {
    if (!_disabledOverride)
        onMouseExit();
}

void Button3d::OnMouseClick() {
    if (!_disabledOverride)
        onClick();
}

// --- Gamepad ---

bool Button3d::TakesGamepad() const {
    return !_disabledOverride && SettingsManager::UseGamepad();
}

void Button3d::OnSubmit(UiEvent&) {
    if (TakesGamepad())
        onGamepadSubmit();
}

void Button3d::OnCancel(UiEvent& event) {
    if (!TakesGamepad())
        return;
    // Cancel reaches the foreground window only if that window accepts this object as its child;
    // otherwise it is dropped.
    auto window = WinManager::Instance()->GetForegroundWindow();
    if (window && window->IsGameobjectAllowedChild(Object()))
        window->OnCancel(event);
}
