/*
 * Climbs from an object towards its canvas, or to the root if there is none, and reverses the
 * indices so that comparisons begin at the outermost level.
 */
#include "ui/windows/DrawOrder.h"

#include <algorithm>

DrawOrder::Place DrawOrder::PlaceOf(const SceneObject& object, const SceneObject* canvas) {
    Place place;
    for (const SceneObject* part = &object; part && part != canvas; part = part->Parent().Get())
        place.push_back(part->SiblingIndex());
    std::ranges::reverse(place);
    return place;
}
