#pragma once

#include <string>
#include <vector>

#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "engine/input/Touches.h"

// The order counts: up to MouseUp an event has the mouse's position.
ENUM(InputKind, uint8_t, MouseMoved, MouseDown, MouseUp, MouseLeft, Wheel, TouchChanged, KeyDown, KeyUp, Written,
     Composed);

// One thing that the player did.
struct InputEvent {
    InputKind Kind = InputKind::MouseMoved;
    // Of the mouse or the touch, in pixels from the lower left; for the wheel, its notches.
    Vector2 Position = {};
    MouseButton Button = MouseButton::Left;
    int Finger = 0;
    // Of a touch. A button of the mouse that is released as Cancelled was not let go by the player.
    TouchPhase Phase = TouchPhase::Began;
    ::Key Key = ::Key::None;
    // The key was held and repeats itself.
    bool IsRepeat = false;
    // What was written, or what an input method is still composing.
    std::string Text = {};

    // Keys held at that moment. `Take` fills them in.
    bool HasShift = false;
    bool HasControl = false;
    bool HasAlt = false;
};

// Everything that comes from the player's devices passes here, in order. Tests put in their own.
namespace InputEvents {

void Add(InputEvent event);
// Those of this frame.
const std::vector<InputEvent>& OfFrame();
// The engine calls it in each frame: takes what has come in since the last one.
void Take();

// The player looks at the client's window.
bool HasFocus();
void SetFocus(bool focus);
// Releases all buttons and fingers as Cancelled: whatever they hold is neither clicked nor dropped.
void LetGo();

// Between these the player writes, by an input method or a keyboard on the screen, too. `where` must stay visible, in
// pixels from the lower left.
void BeginWriting(const Rect& where);
void EndWriting();

}  // namespace InputEvents
