#pragma once

#include "engine/Component.h"

// What stands around the opening hand: who goes first, the prompt or the time that is left, and the buttons.
class MulliganWin : public Component {
    DESCRIBED(MulliganWin, Component)
};
