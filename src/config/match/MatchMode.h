/*
 * Names the modes and the types of a match.
 */
#pragma once

#include <cstdint>

#include "base/Enum.h"

ENUM(MatchMode, int32_t, None, Campaign, SoloArena, VersusArena, PracticeBattle, VersusBattle, EventBattle);
ENUM(MatchType, int32_t, Solo, Challenge, Multi);
