#include "ui/controls/PointerHelpers.h"

#include "ui/controls/PressedInput.h"
#include "ui/input/GamepadInputManager.h"

DESCRIBE(ClickOrTouchTrigger) {}
DESCRIBE(SimplePointerEnterExitHandler) {}
DESCRIBE(NonDrawingRaycastTarget) {}

void ClickOrTouchTrigger::EachFrame() {
    if (!IsMouseOrTouchHeld() && !GamepadInputManager::Instance().GetAnyActionThisFrame())
        return;
    // First, so that the owner may enable it again.
    SetEnabled(false);
    if (OnClickOrTouch)
        OnClickOrTouch();
}
