#pragma once

#include "engine/Component.h"

// Lets the camera beside it order transparent objects by their depth in the view. In reserve.
class ForceOrthographicSortMode : public Component {
    DESCRIBED(ForceOrthographicSortMode, Component)

private:
    void FirstFrame() override;
};
