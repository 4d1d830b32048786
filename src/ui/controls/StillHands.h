#pragma once

#include "ui/controls/FirstLook.h"

// On a button that costs something: also takes no press of a hand that has just pressed at the same place, for what lay
// there before.
class StillHands : public FirstLook {
    DESCRIBED(StillHands, FirstLook)

public:
    bool AcceptsPress(std::optional<double> pressedHere) const override;
};
