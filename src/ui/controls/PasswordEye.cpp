#include "ui/controls/PasswordEye.h"

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"

DESCRIBE(PasswordEye) {}

void PasswordEye::Created() {
    _field = Object().GetComponentInParents<TextField>();
    GetComponent<Button>()->OnClick.Add(this, &PasswordEye::Toggle);
}

// Whoever opens the window next has not asked to see anything.
void PasswordEye::Disabled() {
    if (_field)
        _field->SetSecret(true);
}

void PasswordEye::Toggle() {
    _field->SetSecret(!_field->IsSecret());
    // The press took the cursor, and the player may not have finished.
    _field->Focus();
    const int end = _field->Edited().Length();
    _field->SelectText(end, end);
}
