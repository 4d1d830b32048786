#pragma once

#include <cstdint>

#include "base/Enum.h"

// What the play window offers.
ENUM(PlayModeType, int32_t, None, Story, Puzzle, Practice, SoloArena, VersusArena, Tournament, RankedPlay, CasualPlay,
     Challenge, Event);
