#pragma once

#include "engine/Component.h"

// Lets the image beside it cover the whole canvas, whatever the screen's proportions, without stretching it: what has
// no room is cut off. In reserve.
class UiBestFitImage : public Component {
    DESCRIBED(UiBestFitImage, Component)

private:
    void FirstFrame() override { StartRoutine(Cover()); }
    Routine Cover();
};
