#pragma once

#include "engine/Component.h"

// The stage on which the opening hand is shown.
class MulliganCardController : public Component {
    DESCRIBED(MulliganCardController, Component)
};
