#pragma once

#include "base/ClassWide.h"
#include "engine/Component.h"

// Shows developers how many frames a second the client draws.
class FrameRateCounter : public Component {
    DESCRIBED(FrameRateCounter, Component)

public:
    static inline ClassWide<bool> IsHidden;

private:
    void GuiPass() override;

    double _countsSince = 0;
    int _frames = 0;
    int _framesPerSecond = 0;
};
