#pragma once

#include "engine/Component.h"

// Keeps the UI as large, compared with the screen, as it is on a screen of the reference size.
class CanvasScaler : public Component {
    DESCRIBED(CanvasScaler, Component)

public:
    Vector2 ReferenceSize() const { return _referenceSize; }
    // 0 = go by the width, 1 = go by the height, or in between.
    float Match() const { return _match; }
    // Pixels that one unit of the canvas covers on a screen of this size. For the present one see Canvas::ScaleFactor.
    float ScaleOn(Vector2 screen) const;

private:
    Vector2 _referenceSize{1920, 1080};
    float _match = 0.5f;
};
