#include "ui/controls/ClickOrTouchTrigger.h"

#include "engine/GameTime.h"
#include "ui/controls/PressedInput.h"
#include "ui/input/GamepadInputManager.h"
#include "ui/windows/UiInputController.h"

DESCRIBE(ClickOrTouchTrigger) {}

void ClickOrTouchTrigger::Enabled() {
    _enabledFrame = GameTime::FrameNumber();
}

void ClickOrTouchTrigger::EachFrame() {
    using enum MouseButton;
    // A quick click is over in the frame in which it began. The one that has enabled this must not end it at once.
    const bool isClicked =
        GameTime::FrameNumber() != _enabledFrame && UiInputController::HearsPress(*this, {Left, Right, Middle});
    if (!isClicked && !IsMouseOrTouchHeld() && !GamepadInputManager::Instance().GetAnyActionThisFrame())
        return;
    const Ref self(this);
    OnClickOrTouch();
    // The owner may have closed its window.
    if (self)
        SetEnabled(false);
}
