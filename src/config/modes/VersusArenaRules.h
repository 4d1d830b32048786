#pragma once

#include <cstdint>

// So many end a run.
inline constexpr int32_t MaxVersusArenaWins_ = 7;
