#pragma once

#include "Relief.h"

// Repeats itself after so many units; 0 = never.
Substance Wood(Colour dark, Colour light, float period = 0);
Substance Parchment(Colour tint);
// White leaves it as brass.
Substance Brass(Colour tint = {});
Substance Velvet(Colour tint);
Substance Enamel(Colour tint);
Substance Flat(Colour tint);

constexpr Colour Hex(uint32_t hex, float alpha = 1) {
    auto channel = [hex](int shift) { return static_cast<float>(hex >> shift & 255) / 255; };
    return {channel(16), channel(8), channel(0), alpha};
}

// Thrown by each thing on what it lies on.
constexpr Colour Shadow = Hex(0x0A0402, 0.75f);
