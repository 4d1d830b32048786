#pragma once

#include "engine/Component.h"

// The Tab key leads from the selected control to the next one: to the right, or else below.
class TabNavigation : public Component {
    DESCRIBED(TabNavigation, Component)

private:
    void EachFrame() override;
};
