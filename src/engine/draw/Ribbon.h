#pragma once

#include <span>

#include "engine/draw/DrawList.h"

struct RibbonPoint {
    Vector3 Position;
    float Width;
    Colour Tint;
};

// A band through points of the world, turned to the camera. Its texture runs once from the first to the last.
void AddRibbon(DrawList& list, std::span<const RibbonPoint> points, const DrawStyle& style);
