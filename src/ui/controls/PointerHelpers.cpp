#include "ui/controls/PointerHelpers.h"

#include "ui/LaterFloors.h"
#include "ui/controls/PressedInput.h"

DESCRIBE(ClickOrTouchTrigger) {}
DESCRIBE(SimplePointerEnterExitHandler) {}
DESCRIBE(NonDrawingRaycastTarget) {}

void ClickOrTouchTrigger::EachFrame() {
    if (!IsMouseOrTouchHeld() && !LaterFloors::GetAnyActionThisFrame())
        return;
    // First, so that the owner may enable it again.
    SetEnabled(false);
    if (OnClickOrTouch)
        OnClickOrTouch();
}
