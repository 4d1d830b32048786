#pragma once

#include "engine/Component.h"
#include "engine/ui/UiEvents.h"

// Hangs on chains: sways in the wind now and then, and swings when the pointer comes or presses.
class HangingSign : public Component, public PointerEnterHandler, public PointerDownHandler {
    DESCRIBED(HangingSign, Component)

public:
    void OnPointerEnter(PointerEvent&) override { Push(2.6); }
    void OnPointerDown(PointerEvent&) override { Push(4); }

private:
    void EachFrame() override;
    void Push(double degrees);

    // How many seconds later than the other signs it sways in the wind.
    float _delay = 0;

    double _pushedAt = -10;
    double _swing = 0;
};

// The chains of a column of signs. They end at the lowest sign that is shown.
class SignChains : public Component {
    DESCRIBED(SignChains, Component)

private:
    void EachFrame() override;
};
