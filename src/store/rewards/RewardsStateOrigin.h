#pragma once

#include <cstdint>

#include "base/Enum.h"

// Which screen sent the player to the rewards.
ENUM(RewardsStateOrigin, int32_t, Unknown, EndGameState, StoryState, EventsState, SoloArenaState, VersusArenaState);
