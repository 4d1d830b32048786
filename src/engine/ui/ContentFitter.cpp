/*
 * Sets the size of a rectangle, one axis at a time, to what LayoutSizes reports for its object.
 */
#include "engine/ui/ContentFitter.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/ui/LayoutSizes.h"

DESCRIBE(ContentFitter) {
    PROPERTIES(_horizontal, _vertical);
}

void ContentFitter::SetFit(ContentFit horizontal, ContentFit vertical) {
    Set(_horizontal, horizontal);
    Set(_vertical, vertical);
}

void ContentFitter::Arrange(Axis axis) {
    ContentFit fit = axis == Axis::Horizontal ? _horizontal : _vertical;
    if (fit == ContentFit::Free)
        return;
    LayoutSize wanted = LayoutSizes::Of(Object(), axis);
    // A negative minimum counts as 0, and the preferred size never goes below the minimum: 50 and
    // 30 give 50 in either mode.
    float minimum = std::max(wanted.Minimum, 0.f);
    float size = fit == ContentFit::Minimum ? minimum : std::max(minimum, wanted.Preferred);
    Rectangle::Of(*this).SetSize(axis, size);
}
