#pragma once

#include <cstdint>

// The rank that a player has in each arena by winning runs there. Ranks count down to 1. Those of `RankLadders` have
// nothing to do with them.
namespace ArenaRanks {

inline constexpr int32_t Lowest = 9;
// The rating modes that hold these ranks in a profile.
inline constexpr const char* Solo = "soloArena";
inline constexpr const char* Versus = "versusArena";

}  // namespace ArenaRanks
