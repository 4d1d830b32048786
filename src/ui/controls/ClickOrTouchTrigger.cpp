#include "ui/controls/ClickOrTouchTrigger.h"

#include "ui/controls/PressedInput.h"
#include "ui/input/GamepadInputManager.h"

DESCRIBE(ClickOrTouchTrigger) {}

void ClickOrTouchTrigger::EachFrame() {
    if (!IsMouseOrTouchHeld() && !GamepadInputManager::Instance().GetAnyActionThisFrame())
        return;
    // Switches itself off before it tells anybody, so that the owner may enable it again.
    SetEnabled(false);
    OnClickOrTouch();
}
