/*
 * Asks for the view's height divided by _rowsInView: 600 and 10 rows give 60.
 */
#include "ui/display/FillingRow.h"

#include "engine/ui/ScrollView.h"

DESCRIBE(FillingRow) {
    PROPERTY(_rowsInView);
}

LayoutSize FillingRow::SizeAlong(Axis axis) {
    Ref<ScrollView> list = Object().GetComponentInParents<ScrollView>();
    // Outside a list it asks for nothing.
    if (axis == Axis::Horizontal || !list)
        return {};
    return {.Preferred = list->Viewport().Height() / static_cast<float>(_rowsInView)};
}
