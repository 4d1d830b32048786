#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

// Waits for a press of any device, tells of it and switches itself off. Whoever waits for the next one enables it
// again.
class ClickOrTouchTrigger : public Component {
    DESCRIBED(ClickOrTouchTrigger, Component)

public:
    Event<> OnClickOrTouch;

private:
    void EachFrame() override;
};
