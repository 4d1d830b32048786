#pragma once

#include "engine/ui/Rectangle.h"

// Cuts off what lies below its object in the tree and outside of its rectangle, for the eye and for the pointer.
class Mask : public Component {
    DESCRIBED(Mask, Component)

public:
    ::Rectangle& Rectangle() const;

    // As those of a ClipArea.
    std::array<float, 4> Fades{};
};
