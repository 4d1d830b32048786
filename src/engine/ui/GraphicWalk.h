#pragma once

#include <vector>

#include "base/FunctionRef.h"
#include "engine/draw/DrawList.h"
#include "engine/ui/CanvasGroup.h"

class Graphic;
class SceneObject;

// What lies above a graphic in the tree and counts for it.
struct GraphicSurroundings {
    CanvasGroup::Sum Groups;
    std::vector<ClipArea> Clip;
};

// Visits all enabled graphics of an active tree, those behind first.
void ForEachGraphic(const SceneObject& root,
                    FunctionRef<void(Graphic& graphic, const GraphicSurroundings& surroundings)> visit);
