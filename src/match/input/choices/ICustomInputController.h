#pragma once

#include "match/input/InputCommand.h"
#include "match/input/gamepad/GamepadRecords.h"
#include "match/session/PlayerControllerType.h"

// The component of a window that answers one of the host's special questions.
class ICustomInputController {
public:
    virtual ~ICustomInputController() = default;
};
