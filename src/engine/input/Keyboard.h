#pragma once

#include "base/Enum.h"

// Letters as they are printed on the keys, Escape and its like where the player's settings have them; all others by
// their place on an English keyboard.
ENUM(Key, int32_t, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Number0, Number1,
     Number2, Number3, Number4, Number5, Number6, Number7, Number8, Number9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10,
     F11, F12, Return, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon,
     Quote, Backquote, Comma, Period, Slash, CapsLock, Insert, Delete, Home, End, PageUp, PageDown, Left, Right, Up,
     Down, LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftCommand, RightCommand, Keypad0,
     Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, KeypadEnter, KeypadPlus,
     KeypadMinus, KeypadMultiply, KeypadDivide, KeypadPeriod, PrintScreen, Pause, Menu, Count);

// Went down and went up tell of this frame, and both may be true. They are also true while a text field has focus.
namespace Keyboard {

bool IsHeld(Key key);
bool WentDown(Key key);
bool WentUp(Key key);

bool IsShiftHeld();
// Command counts as Control, because it does the same on some machines.
bool IsControlHeld();
bool IsAltHeld();

// Buttons of the mouse count, too.
bool IsAnyHeld();
bool WentAnyDown();

}  // namespace Keyboard
