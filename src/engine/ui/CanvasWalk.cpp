/*
 * Walks a tree depth-first, parents before children, and tells the visitor which groups and clip
 * areas count for each object. A single surroundings object is changed on the way down and
 * restored on the way up, which saves copying the clip list for each child.
 */
#include "engine/ui/CanvasWalk.h"

#include "engine/SceneObject.h"
#include "engine/ui/Mask.h"

using Visit = FunctionRef<void(const SceneObject&, const CanvasSurroundings&)>;

static void Walk(const SceneObject& object, CanvasSurroundings& surroundings, Visit visit) {
    CanvasGroup::Sum before = surroundings.Groups;
    size_t clipBefore = surroundings.Clip.size();
    // Done before the visit, because a group counts for its own object too.
    object.ForEachEnabled<CanvasGroup>([&](CanvasGroup& group) { surroundings.Groups = group.Below(before); });
    visit(object, surroundings);
    // A mask clips what lies below its object, and not the object itself.
    object.ForEachEnabled<Mask>(
        [&](Mask& mask) { surroundings.Clip.push_back({mask.Rectangle().WorldCorners(), mask.Fades}); });
    for (int i = 0; i < object.ChildCount(); i++) {
        if (Ref<SceneObject> child = object.Child(i); child->IsActiveSelf())
            Walk(*child, surroundings, visit);
    }
    // Put back only after the children, so that the next sibling starts from what the parent left.
    surroundings.Groups = before;
    surroundings.Clip.resize(clipBefore);
}

void WalkCanvas(const SceneObject& root, Visit visit) {
    CanvasSurroundings surroundings;
    if (root.IsActive())
        Walk(root, surroundings, visit);
}
