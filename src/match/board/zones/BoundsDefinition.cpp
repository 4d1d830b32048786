/*
 * Sets a zone's extents when it is created: a non-zero phone value replaces the usual one on
 * mobile layouts.
 */
#include "match/board/zones/BoundsDefinition.h"

#include "ui/PlatformUtils.h"

DESCRIBE(BoundsDefinition) {
    FIELD_AS("Extents", Definition.Extents);
    FIELD(_extentsOnPhone);
}

void BoundsDefinition::Created() {
    if (PlatformUtils::IsMobileLayout() && _extentsOnPhone != Vector3::Zero)
        Definition.Extents = _extentsOnPhone;
}

DESCRIBE(DeckBounds, leftBound, rightBound);
