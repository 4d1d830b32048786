#pragma once

#include <optional>

#include "engine/Component.h"

// Keeps controls clear of a notch and of round corners at the sides of the screen, in a parent that is as wide as the
// screen. Margins that they have anyway count.
class ClearOfNotch : public Component {
    DESCRIBED(ClearOfNotch, Component)

private:
    void Enabled() override { EachFrame(); }
    void EachFrame() override;

    // How far a parent that is narrower than the screen keeps away from its sides by itself.
    float _marginOfParent = 0;

    // Left and right, in parts of the screen.
    Vector2 _covered;
    // From the anchors to the left and the right edge, while nothing is covered.
    std::optional<Vector2> _usualEdges;
};
