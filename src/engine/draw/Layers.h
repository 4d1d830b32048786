#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

// Drawing layers: each scene object is on one, each camera draws some.
namespace Layers {

inline constexpr int Default = 0;
inline constexpr int UI = 5;
inline constexpr int Orthographic = 8;
inline constexpr int UI3D = 9;
inline constexpr int MatchDragging = 10;
inline constexpr int RuneWaveInput = 11;

// -1 for an unknown name.
int Find(std::string_view name);

inline constexpr uint32_t All = ~0u;
constexpr uint32_t MaskOf(std::initializer_list<int> layers) {
    uint32_t mask = 0;
    for (int layer : layers)
        mask |= 1u << layer;
    return mask;
}

}  // namespace Layers
