#include "engine/ui/CanvasScaler.h"

#include <cmath>

DESCRIBE(CanvasScaler) {
    FIELD_AS("referenceSize", _referenceSize);
    FIELD_AS("match", _match);
}

float CanvasScaler::ScaleOn(Vector2 screen) const {
    if (_referenceSize.x <= 0 || _referenceSize.y <= 0)
        return 1;
    return std::pow(screen.x / _referenceSize.x, 1 - _match) * std::pow(screen.y / _referenceSize.y, _match);
}
