#pragma once

#include "engine/Component.h"

// A light of the HUD that swells and fades when its object is activated, and then switches it off. One that pulses goes
// on until somebody else does.
class HudFlash : public Component {
    DESCRIBED(HudFlash, Component)

private:
    void Enabled() override;
    void Disabled() override;

    float _seconds = 0.6f;
    float _growsTo = 1.4f;
    bool _pulses = false;
};
