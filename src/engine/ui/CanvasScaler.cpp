/*
 * Scales by the tighter side: a reference of 1920 by 1080 gets 2 on 3840 by 2400. Without a
 * positive reference size the scale is 1.
 */
#include "engine/ui/CanvasScaler.h"

#include <algorithm>

DESCRIBE(CanvasScaler) {
    PROPERTY(_referenceSize);
}

float CanvasScaler::ScaleOn(Vector2 screen) const {
    if (_referenceSize.x <= 0 || _referenceSize.y <= 0)
        return 1;
    return std::min(screen.x / _referenceSize.x, screen.y / _referenceSize.y);
}
