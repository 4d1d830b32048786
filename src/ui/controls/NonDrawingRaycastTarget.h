#pragma once

#include "engine/ui/Graphic.h"

// Catches the pointer without showing anything. In reserve.
class NonDrawingRaycastTarget : public Graphic {
    DESCRIBED(NonDrawingRaycastTarget, Graphic)
};
