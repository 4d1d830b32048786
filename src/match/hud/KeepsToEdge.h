#pragma once

#include "engine/Component.h"

// What lies on the board's overlay, but belongs to the left or right edge of the screen, clear of notches.
class KeepsToEdge : public Component {
    DESCRIBED(KeepsToEdge, Component)

private:
    void Created() override { EachFrame(); }
    void EachFrame() override;

    // The distance from the left edge; a negative one is from the right edge.
    float _distance = 0;
    // The farthest that it goes from the board's middle, however wide the screen is.
    float _farthest = 10000;

    float _shownAt = 0;
};
