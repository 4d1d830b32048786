#pragma once

#include "engine/Component.h"

// Beside an animator: lets it begin later than that of the object before it, by this part of its first clip.
class InTurn : public Component {
    DESCRIBED(InTurn, Component)

private:
    void Enabled() override;

    float _apart = 0.15f;
    // So many neighbours begin together.
    int32_t _perRow = 1;
    // The objects behind this place begin together with the one there.
    int32_t _last = 12;
};
