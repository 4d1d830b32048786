#pragma once

#include "engine/ui/Rectangle.h"

// Arranges the UI once a frame, after destructions and before drawing, where something has changed.
namespace Layout {

// Sizes of `rectangle` and all below it are right on return, texts included.
void RebuildNow(Rectangle& rectangle);
// What an object wants or what its group does has changed.
void MarkDirty(const SceneObject& object);

}  // namespace Layout

// On components that set the size of their own object or of its children. Widths are all set before heights.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void Arrange(Axis axis) = 0;
};
