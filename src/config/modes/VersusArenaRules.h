#pragma once

#include <cstdint>

// A run ends with this many wins.
inline constexpr int32_t MaxVersusArenaWins_ = 7;
