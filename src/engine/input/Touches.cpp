#include "engine/input/Touches.h"

#include "engine/input/DeviceState.h"

const std::vector<Touch>& Touches::All() {
    return DeviceState::The->Touches;
}
