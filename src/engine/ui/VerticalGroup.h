#pragma once

#include "engine/ui/LineGroup.h"

// The first child stands at the top.
class VerticalGroup : public LineGroup {
    DESCRIBED(VerticalGroup, LineGroup)

protected:
    Axis Direction() const override { return Axis::Vertical; }
};
