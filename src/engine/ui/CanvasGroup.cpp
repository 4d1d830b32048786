/*
 * Combines groups that lie one below the other: alphas multiply, so 0.5 below 0.5 gives 0.25, and
 * a flag stays true only if it is true in all of them.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/SceneObject.h"

DESCRIBE(CanvasGroup) {
    PROPERTY(_alpha);
    FIELD_AS("interactable", _isInteractable);
    PROPERTY(_blocksPointer);
}

CanvasGroup::Sum CanvasGroup::Below(const Sum& above) const {
    // LooksInteractable reads the field itself, because IsInteractable() also turns false while
    // the group is pausing.
    return {.Alpha = above.Alpha * _alpha,
            .IsInteractable = above.IsInteractable && IsInteractable(),
            .LooksInteractable = above.LooksInteractable && _isInteractable,
            .BlocksPointer = above.BlocksPointer && _blocksPointer};
}

CanvasGroup::Sum CanvasGroup::Over(const SceneObject& object) {
    Sum sum;
    // The result does not depend on the order.
    for (Ref<const SceneObject> above = &object; above; above = above->Parent())
        above->ForEachEnabled<CanvasGroup>([&](CanvasGroup& group) { sum = group.Below(sum); });
    return sum;
}
