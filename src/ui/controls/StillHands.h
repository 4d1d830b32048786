#pragma once

#include "ui/controls/FirstLook.h"

// On a button that costs or destroys something, be it a turn: a `FirstLook` that also takes no press of a hand that has
// just pressed something else at the same place. To keys, all is one place.
class StillHands : public FirstLook {
    DESCRIBED(StillHands, FirstLook)

public:
    bool AcceptsPress(std::optional<double> pressedHere) const override;
};
