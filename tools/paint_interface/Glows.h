#pragma once

#include <span>

#include "engine/draw/Picture.h"

// White light in the shape of a control, to be laid behind it.
struct Glow {
    const char* Name;
    int Width;
    int Height;
    // How far a place is outside the shape; (0, 0) is the middle of the picture and (1, 1) its corner.
    float (*Distance)(float x, float y);
};

std::span<const Glow> AllGlows();
Picture PaintGlow(const Glow& glow);
