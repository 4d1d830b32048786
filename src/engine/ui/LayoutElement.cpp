/*
 * Hands the size settings of an object to the layout unchanged, three for each axis, with -1
 * passed on as well.
 */
#include "engine/ui/LayoutElement.h"

DESCRIBE(LayoutElement) {
    PROPERTIES(_minimumWidth, _minimumHeight, _preferredWidth, _preferredHeight, _flexibleWidth, _flexibleHeight,
               _ignoresLayout);
}

LayoutSize LayoutElement::SizeAlong(Axis axis) {
    if (axis == Axis::Horizontal)
        return {_minimumWidth, _preferredWidth, _flexibleWidth};
    return {_minimumHeight, _preferredHeight, _flexibleHeight};
}
