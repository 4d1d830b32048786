/*
 * Keeps the sizes and places of layout groups up to date. MarkDirty and Resized collect objects in
 * a shared state; Settle, run in the frame's layout step, finds the topmost group that each one
 * affects and rebuilds it. A rebuild measures from the children up and arranges from the parent
 * down. RebuildNow does the same at once for a single rectangle.
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <vector>

#include "base/ClassWide.h"
#include "engine/FrameSystem.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutGroup.h"

namespace {

struct State {
    std::vector<Ref<SceneObject>> Dirty;
    int64_t Rebuilds = 0;
    // Sizes that change meanwhile are seen by the rebuild that changes them.
    bool IsRebuilding = false;
    // An object gave itself another size after its parent had arranged it.
    bool MustRepeat = false;
};
ClassWide<State> state;

// Sizes that go by each other settle within a few rounds, or never.
constexpr int MostRounds = 8;

template <class Visit>
void ForEachChild(const SceneObject& object, Visit visit) {
    for (int i = 0; i < object.ChildCount(); i++) {
        if (Ref<SceneObject> child = object.Child(i); child->IsActiveSelf())
            visit(*child);
    }
}

template <class T>
bool HasEnabled(const SceneObject& object) {
    bool found = false;
    object.ForEachEnabled<T>([&](T&) { found = true; });
    return found;
}

bool IsInGroup(const SceneObject& object) {
    Ref<SceneObject> parent = object.Parent();
    return parent && HasEnabled<LayoutGroup>(*parent);
}

// Leaves out what is switched off below the object. What lies above it doesn't count, because windows are arranged
// before they are shown.
void Measure(const SceneObject& object, Axis axis) {
    // Children come first, so that a controller can go by sizes they have already measured.
    ForEachChild(object, [&](SceneObject& child) { Measure(child, axis); });
    object.ForEachEnabled<LayoutController>(
        [&](LayoutController& controller) { Guarded(object.Name(), [&] { controller.Measure(axis); }); });
}

void ArrangeOne(const SceneObject& object, Axis axis) {
    // An object without a rectangle has nothing to arrange itself, but Arrange still goes on to
    // its children.
    auto* rectangle = dynamic_cast<Rectangle*>(&object.Transform());
    if (!rectangle)
        return;
    Vector2 size = rectangle->Size();
    // Controllers that set the object's own size go first, so the others share out the new size
    // among the children.
    for (bool ownSize : {true, false}) {
        object.ForEachEnabled<LayoutController>([&](LayoutController& controller) {
            if (controller.SetsOwnSize() == ownSize)
                Guarded(object.Name(), [&] { controller.Arrange(axis); });
        });
    }
    if (rectangle->Size() != size && IsInGroup(object))
        state->MustRepeat = true;
}

void Arrange(SceneObject& object, Axis axis) {
    ArrangeOne(object, axis);
    ForEachChild(object, [&](SceneObject& child) { Arrange(child, axis); });
}

void Rebuild(SceneObject& object) {
    state->Rebuilds++;
    state->IsRebuilding = true;
    for (int round = 0; round < MostRounds; round++) {
        state->MustRepeat = false;
        // Widths are arranged before heights are measured, because a wrapped text or a flexible
        // grid gets its height from its width.
        for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
            Measure(object, axis);
            Arrange(object, axis);
        }
        if (!state->MustRepeat)
            break;
    }
    state->IsRebuilding = false;
}

// The topmost object whose size or children go by this one; none when nothing does.
SceneObject* RootOf(SceneObject& object) {
    SceneObject* root = HasEnabled<LayoutController>(object) ? &object : nullptr;
    // Climbs as long as the parent has an enabled group: a label in a row in a column leads to the
    // column.
    for (SceneObject* inner = &object; IsInGroup(*inner); inner = root)
        root = inner->Parent().Get();
    return root;
}

int DepthOf(const SceneObject& object) {
    int depth = 0;
    for (auto above = object.Parent(); above; above = above->Parent())
        depth++;
    return depth;
}

// Outer ones first, because they set the sizes of inner ones.
std::vector<Ref<SceneObject>> TakeRoots() {
    std::vector<std::pair<int, SceneObject*>> roots;
    // The list is emptied first, so marks made during the coming rebuilds wait for the next round
    // of Settle.
    for (const Ref<SceneObject>& dirty : std::exchange(state->Dirty, {})) {
        SceneObject* root = dirty && dirty->IsActive() ? RootOf(*dirty) : nullptr;
        if (root)
            roots.emplace_back(DepthOf(*root), root);
    }
    // Sorting also puts equal roots side by side, as std::unique needs. Two changed labels of one
    // group thus cause one rebuild.
    std::sort(roots.begin(), roots.end());
    roots.erase(std::unique(roots.begin(), roots.end()), roots.end());
    std::vector<Ref<SceneObject>> ordered;
    for (auto [depth, root] : roots)
        ordered.emplace_back(root);
    return ordered;
}

// Canvases are fitted first, so that changes of their size are settled in the same step.
const FrameSystem layout(FrameStep::Layout, [] {
    for (Canvas* canvas : Canvas::All())
        canvas->Fit();
    Layout::Settle();
});

}  // namespace

void Layout::RebuildNow(Rectangle& rectangle) {
    Vector2 size = rectangle.Size();
    Rebuild(rectangle.Object());
    // Resized keeps quiet during a rebuild, so the groups above learn of the new size only through
    // this mark.
    if (rectangle.Size() != size)
        MarkDirty(rectangle.Object());
}

void Layout::Settle() {
    // A call from within a rebuild leaves the list to a later call.
    if (state->IsRebuilding)
        return;
    for (int round = 0; round < MostRounds && !state->Dirty.empty(); round++) {
        for (const Ref<SceneObject>& root : TakeRoots()) {
            if (root)
                Rebuild(*root);
        }
    }
    // Whatever is still dirty after the last round is dropped, so sizes that never settle don't go
    // on into the next frame.
    state->Dirty.clear();
}

void Layout::MarkDirty(const SceneObject& object) {
    // Catches only repeated marks of the same object in a row; TakeRoots removes the other
    // duplicates.
    if (state->Dirty.empty() || state->Dirty.back().Get() != &object)
        state->Dirty.emplace_back(const_cast<SceneObject*>(&object));
}

void Layout::Resized(const Rectangle& rectangle) {
    if (!state->IsRebuilding)
        MarkDirty(rectangle.Object());
}

int64_t Layout::RebuildCount() {
    return state->Rebuilds;
}
