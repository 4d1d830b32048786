#pragma once

#include "engine/ui/Rectangle.h"

// Gives a button an area of another size where it can be hit, centred on it. In reserve.
class ButtonHitBoxOverride : public Component {
    DESCRIBED(ButtonHitBoxOverride, Component)

private:
    void Created() override;
    void Enabled() override;

    float _width = 0;
    float _height = 0;

    Ref<Rectangle> _hitBox;
};
