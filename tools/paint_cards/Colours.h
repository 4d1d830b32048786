#pragma once

#include <map>
#include <stdexcept>
#include <string>

#include "base/Math.h"

using Colours = std::map<std::string, Colour, std::less<>>;

// 0xRRGGBB
constexpr Colour Hex(uint32_t hex) {
    auto channel = [&](int shift) { return static_cast<float>(hex >> shift & 255) / 255; };
    return {channel(16), channel(8), channel(0)};
}

// One of the table, or "#RRGGBB" with an opacity if it has two digits more.
inline Colour FindColour(const Colours& colours, const std::string& name) {
    if (name.starts_with('#')) {
        const auto value = static_cast<uint32_t>(std::stoul(name.substr(1), nullptr, 16));
        return name.size() > 7 ? Hex(value >> 8).WithAlpha(static_cast<float>(value & 255) / 255) : Hex(value);
    }
    auto found = colours.find(name);
    if (found == colours.end())
        throw std::runtime_error("There is no colour \"" + name + "\"");
    return found->second;
}

constexpr Colour Mix(Colour from, Colour to, double part) {
    auto between = [&](float a, float b) { return a + ((b - a) * static_cast<float>(part)); };
    return {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b)};
}
