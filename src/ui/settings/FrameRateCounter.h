#pragma once

#include "engine/Component.h"

// Shows developers how many frames a second the client draws.
class FrameRateCounter : public Component {
    DESCRIBED(FrameRateCounter, Component)

private:
    void GuiPass() override;

    double _countsSince = 0;
    int _frames = 0;
    int _framesPerSecond = 0;
};
