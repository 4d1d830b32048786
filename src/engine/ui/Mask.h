#pragma once

#include "engine/ui/Rectangle.h"

// Cuts off what lies below its object in the tree and outside of its rectangle, for the eye and for the pointer.
class Mask : public Component {
    DESCRIBED(Mask, Component)

public:
    ::Rectangle& Rectangle() const;

    // How much of its width or height fades out towards the left, right, lower and upper edge.
    std::array<float, 4> Fades{};
};
