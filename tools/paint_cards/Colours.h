#pragma once

#include <map>
#include <string>

#include "base/Math.h"

using Colours = std::map<std::string, Colour, std::less<>>;

// 0xRRGGBB
constexpr Colour Hex(uint32_t hex) {
    auto channel = [&](int shift) { return static_cast<float>(hex >> shift & 255) / 255; };
    return {channel(16), channel(8), channel(0)};
}

constexpr Colour Mix(Colour from, Colour to, double part) {
    auto between = [&](float a, float b) { return a + ((b - a) * static_cast<float>(part)); };
    return {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b)};
}
