#pragma once

#include <cstdint>

#include "base/Enum.h"

// The two sides of a match as this client shows them. Tables of the board are indexed by it.
ENUM(PlayerControllerType, int32_t, Player, Opponent, Count);
