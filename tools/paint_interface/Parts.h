#pragma once

#include <span>

#include "base/Math.h"
#include "engine/draw/Picture.h"

struct Part {
    const char* Name;
    // Edges that keep their width, in units: left, bottom, right, top.
    Vector4 Border;
    Picture (*Paint)();
};

std::span<const Part> AllParts();
// For behind all menus, without transparency.
Picture PaintBackground();
