#pragma once

#include <span>

#include "Relief.h"

// Drawn on 64 by 64 units.
struct Icon {
    const char* Name;
    // Words of a path: M, L and C as usual, Z, O x y radius, A x y radius from to (degrees), R x y width height radius.
    // Before them "fill", "line WIDTH" or "cut", and so on after each ";".
    const char* Drawing;
};

std::span<const Icon> AllIcons();
// Pure shape, without colour.
Relief::Shape ShapeOf(const Icon& icon);
const Icon& FindIcon(std::string_view name);
// Nearly white, so that it takes any colour.
Picture PaintIcon(const Icon& icon);
// Framed in brass, for dialogs and rewards.
Picture PaintIconOnVelvet(const Icon& icon, uint32_t velvet = 0x7A1E1A);

void RoundedRectangle(cairo_t* path, double x, double y, double width, double height, double radius);
