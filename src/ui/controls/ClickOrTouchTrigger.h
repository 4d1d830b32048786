#pragma once

#include <cstdint>

#include "engine/Component.h"
#include "engine/Event.h"

// Waits for a press of any device, tells of it and switches itself off. Whoever waits for the next one enables it
// again.
class ClickOrTouchTrigger : public Component {
    DESCRIBED(ClickOrTouchTrigger, Component)

public:
    Event<> OnClickOrTouch;

private:
    void Enabled() override;
    void EachFrame() override;

    int64_t _enabledFrame = 0;
};
