#pragma once

#include <cstdint>
#include <span>

#include "engine/draw/Picture.h"

// A part of a gamepad, as texts and buttons show it.
struct GamepadGlyph {
    const char* Name;
    float Width;
    // The path of its outline, and what stands on it. Both as in an Icon.
    const char* Plate;
    const char* Mark;
    uint32_t MarkColour;
};

std::span<const GamepadGlyph> AllGamepadGlyphs();
Picture PaintGamepadGlyph(const GamepadGlyph& glyph);

// The mouse's pointer over things that can be taken, and while it holds one.
Picture PaintOpenHand();
Picture PaintClosedHand();
