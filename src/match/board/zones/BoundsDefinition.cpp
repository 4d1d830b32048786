#include "match/board/zones/BoundsDefinition.h"

DESCRIBE(BoundsDefinition) {
    FIELD_AS("Extents", Definition.Extents);
}

DESCRIBE(DeckBounds) {
    FIELD(leftBound);
    FIELD(rightBound);
}
