#pragma once

#include "engine/Component.h"

// Beside an animator: lets it begin a little later than that of the object before it.
class EnterInTurn : public Component {
    DESCRIBED(EnterInTurn, Component)

private:
    void Enabled() override;

    // How much later, as a part of the clip with which it enters.
    float _apart = 0.15f;
    // So many neighbours begin together.
    int32_t _perRow = 1;
    // The objects behind this place begin together with the one there.
    int32_t _last = 12;
};
