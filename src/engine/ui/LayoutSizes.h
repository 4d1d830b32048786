#pragma once

#include "engine/ui/Rectangle.h"

// How much room something wants along one axis. Below 0 = says nothing about it.
struct LayoutSize {
    float Minimum = -1;
    float Preferred = -1;
    // Its share of what is left over.
    float Flexible = -1;
};

// On components that tell the layout how large their object wants to be. Of several on one object, each value comes
// from the one of the highest priority that says something, and from the largest among equals.
class LayoutSizes {
public:
    virtual ~LayoutSizes() = default;
    // Asked for widths first; heights are asked for when the widths are final.
    virtual LayoutSize SizeAlong(Axis axis) = 0;
    virtual int LayoutPriority() const { return 0; }

    static LayoutSize Of(const SceneObject& object, Axis axis);
};
