#pragma once

#include <cstdint>

// The ladders of ranked matches. Ranks count down to the top tier, where a player has a position among the others
// there. `ArenaRanks` have nothing to do with them.
namespace RankLadders {

// Each ladder has a rating mode for its ranks, and one for the positions at its top.
inline constexpr char RANKED_PVP[] = "rankedPvP";
inline constexpr char LEGEND[] = "legend";
inline constexpr char RANKED_VS_ARENA[] = "versusArenaV2";
inline constexpr char LEGEND_VS_ARENA[] = "arenaLegend";

struct Ladder {
    const char* RankMode;
    const char* LegendMode;
    bool IsArena;
};
inline constexpr Ladder RankedLadder{RANKED_PVP, LEGEND, false};
inline constexpr Ladder ArenaLadder{RANKED_VS_ARENA, LEGEND_VS_ARENA, true};

inline constexpr int32_t Lowest = 12;
// The highest one on which a defeat costs no star.
inline constexpr int32_t LastSafeRank = 11;
inline constexpr int32_t TopTier = 0;
inline constexpr int32_t NoPosition = -1;

}  // namespace RankLadders
