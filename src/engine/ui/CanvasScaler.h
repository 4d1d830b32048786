#pragma once

#include "engine/Component.h"

// Keeps the UI as large, compared with the screen, as it is on a screen of the reference size. What fits there fits on
// screens of any shape: wider ones have room left at the sides, squarer ones above and below.
class CanvasScaler : public Component {
    DESCRIBED(CanvasScaler, Component)

public:
    Vector2 ReferenceSize() const { return _referenceSize; }
    // Pixels that one unit of the canvas covers on a screen of this size. For the present one see Canvas::ScaleFactor.
    float ScaleOn(Vector2 screen) const;

private:
    Vector2 _referenceSize{1920, 1080};
};
