#pragma once

#include "base/Neighbour.h"

// The main menu's tabs and pages, for the gamepad's buttons that no window took.
class MenuNavigation : public Neighbour<MenuNavigation> {
public:
    // -1 for the previous, 1 for the next one.
    virtual void MoveTab(int /*step*/) {}
    virtual void MovePage(int /*step*/) {}
};
