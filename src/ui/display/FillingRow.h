#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/LayoutSizes.h"

// A row of a list that is as high as a part of the view, so that so many rows fill it on any screen.
class FillingRow : public Component, public LayoutSizes {
    DESCRIBED(FillingRow, Component)

public:
    LayoutSize SizeAlong(Axis axis) override;
    int LayoutPriority() const override { return 2; }

private:
    int32_t _rowsInView = 10;
};
