#pragma once

#include <string>

#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"

ENUM(InputKind, uint8_t, MouseMoved, MouseDown, MouseUp, Wheel, TouchChanged, KeyDown, KeyUp, TextWritten,
     TextComposed);

// One thing that the player did.
struct InputEvent {
    InputKind Kind;
    // Of the mouse or the touch, in pixels from the lower left; for the wheel, its notches.
    Vector2 Position = {};
    MouseButton Button = MouseButton::Left;
    int Finger = 0;
    TouchPhase Phase = TouchPhase::Began;
    ::Key Key = ::Key::None;
    // The key was held and repeats itself.
    bool IsRepeat = false;
    // Written, or still being composed by an input method.
    std::string Text = {};
};

// Everything that comes from the player's devices passes here, in order. Tests put in their own.
namespace InputEvents {

void Add(InputEvent event);
// Those of this frame.
const std::vector<InputEvent>& OfFrame();

// The player looks at the client's window.
bool HasFocus();
void SetFocus(bool focus);

}  // namespace InputEvents
