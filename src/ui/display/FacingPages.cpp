/*
 * Lets the grid place its cells, then moves each half outwards by half the gap.
 */
#include "ui/display/FacingPages.h"

#include "engine/SceneObject.h"

DESCRIBE(FacingPages) {
    PROPERTY(_gap);
}

// A grid places its cells here, in both directions.
void FacingPages::ArrangeVertically() {
    // Must come first: the shift below is added to the places set here.
    Grid::ArrangeVertically();
    const Rect pages = ::Rectangle::Of(*this).Area();
    for (const Ref<SceneObject>& child : Object().Children()) {
        auto& cell = static_cast<::Rectangle&>(child->Transform());
        const bool isOnTheRight = cell.LocalPosition().x > pages.x + pages.width / 2;
        cell.SetAnchoredPosition(cell.AnchoredPosition() + Vector2(isOnTheRight ? _gap / 2 : -_gap / 2, 0));
    }
}
