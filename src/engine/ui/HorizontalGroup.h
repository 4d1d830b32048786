#pragma once

#include "engine/ui/LineGroup.h"

// The first child stands on the left.
class HorizontalGroup : public LineGroup {
    DESCRIBED(HorizontalGroup, LineGroup)

protected:
    Axis Direction() const override { return Axis::Horizontal; }
};
