#pragma once

#include "engine/Component.h"

// Lets the image beside it cover the whole canvas, whatever the screen's proportions, without stretching it.
// In reserve.
class UiBestFitImage : public Component {
    DESCRIBED(UiBestFitImage, Component)

private:
    void FirstFrame() override;
    Routine Cover();
};
