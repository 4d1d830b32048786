/*
 * Reads position, buttons and wheel of the mouse from the shared DeviceState and changes nothing
 * there; the number of a MouseButton is its index into the flags.
 */
#include "engine/input/Mouse.h"

#include "engine/input/DeviceState.h"

Vector2 Mouse::Position() {
    return DeviceState::The->MousePosition;
}

bool Mouse::IsHeld(MouseButton button) {
    return DeviceState::The->Buttons.Held[static_cast<size_t>(button)];
}

bool Mouse::WentDown(MouseButton button) {
    return DeviceState::The->Buttons.WentDown[static_cast<size_t>(button)];
}

bool Mouse::WentUp(MouseButton button) {
    return DeviceState::The->Buttons.WentUp[static_cast<size_t>(button)];
}

Vector2 Mouse::Wheel() {
    return DeviceState::The->Wheel;
}
