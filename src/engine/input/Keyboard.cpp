/*
 * Answers questions about keys from the flags in the shared DeviceState, which it only reads; the
 * number of a Key is its index there. The questions about Shift, Control and Alt go through
 * IsHeld, so a key on either side of the keyboard will do.
 */
#include "engine/input/Keyboard.h"

#include "engine/input/DeviceState.h"

bool Keyboard::IsHeld(Key key) {
    return DeviceState::The->Keys.Held[static_cast<size_t>(key)];
}

bool Keyboard::WentDown(Key key) {
    return DeviceState::The->Keys.WentDown[static_cast<size_t>(key)];
}

bool Keyboard::WentUp(Key key) {
    return DeviceState::The->Keys.WentUp[static_cast<size_t>(key)];
}

bool Keyboard::IsShiftHeld() {
    return IsHeld(Key::LeftShift) || IsHeld(Key::RightShift);
}

bool Keyboard::IsControlHeld() {
    return IsHeld(Key::LeftControl) || IsHeld(Key::RightControl) || IsHeld(Key::LeftCommand) ||
           IsHeld(Key::RightCommand);
}

bool Keyboard::IsAltHeld() {
    return IsHeld(Key::LeftAlt) || IsHeld(Key::RightAlt);
}

bool Keyboard::IsAnyHeld() {
    return DeviceState::The->Keys.Held.any() || DeviceState::The->Buttons.Held.any();
}

bool Keyboard::WentAnyDown() {
    return DeviceState::The->Keys.WentDown.any() || DeviceState::The->Buttons.WentDown.any();
}
