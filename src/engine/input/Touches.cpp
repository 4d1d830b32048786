/*
 * Hands out the touches in the shared DeviceState and stores there the two settings for fingers.
 */
#include "engine/input/Touches.h"

#include "engine/input/DeviceState.h"

const std::vector<Touch>& Touches::All() {
    return DeviceState::The->Touches;
}

void Touches::AllowSeveral(bool areAllowed) {
    DeviceState::The->AllowsSeveralTouches = areAllowed;
}

void Touches::ActAsMouse(bool doThey) {
    DeviceState::The->TouchesAreMouse = doThey;
}
