#include "ui/controls/ClickOrTouchTrigger.h"

#include "ui/controls/PressedInput.h"
#include "ui/input/GamepadInputManager.h"

DESCRIBE(ClickOrTouchTrigger) {}

void ClickOrTouchTrigger::EachFrame() {
    if (!IsMouseOrTouchHeld() && !GamepadInputManager::Instance().GetAnyActionThisFrame())
        return;
    const Ref self(this);
    OnClickOrTouch();
    // The owner may have closed its window.
    if (self)
        SetEnabled(false);
}
