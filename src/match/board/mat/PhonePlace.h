#pragma once

#include "engine/Component.h"

// Stands elsewhere on phones, where the board lies higher and leaves the lower edge to the hand.
class PhonePlace : public Component {
    DESCRIBED(PhonePlace, Component)

private:
    void Created() override;

    Vector3 _position;
    Vector3 _scale{1, 1, 1};
    // There is no room for it on phones of 16:9.
    bool _needsWideScreen = false;
};
