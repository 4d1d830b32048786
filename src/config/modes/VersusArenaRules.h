#pragma once

#include <cstdint>

// They end a run at the top.
inline constexpr int32_t MaxVersusArenaWins_ = 7;
