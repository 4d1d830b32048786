#pragma once

#include <array>
#include <span>
#include <string>

#include "engine/draw/Material.h"
#include "services/core/ProfileRecords.h"

class LocalizeScrivenTelvo;

// The words for ranks. They count down from 12; at 0, the top tier, a player has a position among the others there.
namespace Ranks {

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
inline constexpr int32_t TopTier = 0;
inline constexpr int32_t NoPosition = -1;

// The rating of a player who has not played in that mode.
ProfileRating GetDefaultRating(const std::string& ratingMode);
// None when there is no record of that mode.
const ProfileRating* FindRating(std::span<const ProfileRating> ratings, const std::string& ratingMode);

// Ranks that have no constellation become the nearest one that has, with a line in the log.
ProfileRating RatingOrDefault(std::span<const ProfileRating> ratings, const std::string& ratingMode);
int32_t FindPosition(std::span<const ProfileRating> ratings, const std::string& legendMode);

// For the red, green and blue areas of a rank's picture.
using Tints = std::array<Colour, 3>;
Asset<Material> Tinted(const Material& material, const Tints& tints);

// In the player's language.
std::string GetRankLabelText(int32_t rank, int32_t legendRank);
void SetRankLabel(LocalizeScrivenTelvo& label, int32_t rank, int32_t legendRank);
void SetRankLabelNoWords(LocalizeScrivenTelvo& label, int32_t rank, int32_t legendRank);
void SetRankLabelTitleOnly(LocalizeScrivenTelvo& label, int32_t rank);
// The number, or at the top tier the position.
std::string GetRankNumberText(int32_t rank, int32_t legendRank);

}  // namespace Ranks
