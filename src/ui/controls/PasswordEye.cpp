#include "ui/controls/PasswordEye.h"

#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"

DESCRIBE(PasswordEye) {}

void PasswordEye::Created() {
    _field = Object().GetComponentInParents<TextField>();
    GetComponent<Button>()->OnClick.Add(this, &PasswordEye::Toggle);
}

// Hides the password again, because nobody has asked to see it when the window opens the next time.
void PasswordEye::Disabled() {
    if (_field)
        _field->SetSecret(true);
}

void PasswordEye::Toggle() {
    _field->SetSecret(!_field->IsSecret());
    // The press has taken the cursor out of the field, and the player may not have finished writing.
    _field->Focus();
    const int end = _field->Edited().Length();
    _field->SelectText(end, end);
}
