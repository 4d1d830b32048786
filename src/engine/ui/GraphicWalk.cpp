/*
 * Walks a tree depth first and hands its enabled graphics to a visitor, along with the group sums
 * and clip areas from above. One GraphicSurroundings serves the whole walk, changed on the way
 * down and restored on the way up.
 */
#include "engine/ui/GraphicWalk.h"

#include "engine/SceneObject.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Mask.h"

namespace {

using Visit = FunctionRef<void(Graphic&, const GraphicSurroundings&)>;

void Walk(const SceneObject& object, GraphicSurroundings& surroundings, Visit visit) {
    CanvasGroup::Sum before = surroundings.Groups;
    size_t clipBefore = surroundings.Clip.size();
    object.ForEachEnabled<CanvasGroup>([&](CanvasGroup& group) { surroundings.Groups = group.Below(before); });
    object.ForEachEnabled<Graphic>([&](Graphic& graphic) { visit(graphic, surroundings); });
    // Pushed after the object's own graphics were visited, so a mask cuts its children only.
    object.ForEachEnabled<Mask>([&](Mask& mask) { surroundings.Clip.push_back({mask.Rectangle().WorldCorners()}); });
    for (int i = 0; i < object.ChildCount(); i++) {
        if (Ref<SceneObject> child = object.Child(i); child->IsActiveSelf())
            Walk(*child, surroundings, visit);
    }
    // Siblings that come next must not inherit this object's groups and masks.
    surroundings.Groups = before;
    surroundings.Clip.resize(clipBefore);
}

}  // namespace

void ForEachGraphic(const SceneObject& root, Visit visit) {
    GraphicSurroundings surroundings;
    if (root.IsActive())
        Walk(root, surroundings, visit);
}
