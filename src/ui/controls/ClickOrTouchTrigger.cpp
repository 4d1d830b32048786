#include "ui/controls/ClickOrTouchTrigger.h"

#include "engine/GameTime.h"
#include "ui/controls/PressedInput.h"
#include "ui/input/GamepadInputManager.h"

DESCRIBE(ClickOrTouchTrigger) {}

void ClickOrTouchTrigger::Enabled() {
    _enabledFrame = GameTime::FrameNumber();
}

void ClickOrTouchTrigger::EachFrame() {
    // A quick press may have enabled this, and must not end it at once.
    const bool isPressed = GameTime::FrameNumber() == _enabledFrame ? IsMouseOrTouchHeld() : IsMouseOrTouchPressed();
    if (!isPressed && !GamepadInputManager::Instance().GetAnyActionThisFrame())
        return;
    const Ref self(this);
    OnClickOrTouch();
    // The owner may have closed its window.
    if (self)
        SetEnabled(false);
}
