#pragma once

#include <span>

#include "base/Math.h"
#include "engine/draw/Picture.h"

struct Icon;

struct Part {
    const char* Name;
    // Edges that keep their width, in units: left, bottom, right, top.
    Vector4 Border;
    Picture (*Paint)();
};

std::span<const Part> AllParts();
// Nearly white, so that it takes any colour.
Picture PaintIcon(const Icon& icon);
// In brass on velvet, for dialogs and rewards.
Picture PaintMedallion(const Icon& icon, uint32_t velvet = 0x7A1E1A);
// For behind all menus, without transparency.
Picture PaintBackground();
