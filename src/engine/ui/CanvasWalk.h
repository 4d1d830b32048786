#pragma once

#include <vector>

#include "base/FunctionRef.h"
#include "engine/draw/DrawList.h"
#include "engine/ui/CanvasGroup.h"

// What lies above an object in the tree and counts for all that is on it.
struct CanvasSurroundings {
    CanvasGroup::Sum Groups;
    std::vector<ClipArea> Clip;
};

// Visits the active objects of a tree, those behind first.
void WalkCanvas(const SceneObject& root,
                FunctionRef<void(const SceneObject& object, const CanvasSurroundings& surroundings)> visit);
