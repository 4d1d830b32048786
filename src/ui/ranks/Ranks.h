#pragma once

#include <array>
#include <span>
#include <string>

#include "config/modes/RankLadders.h"
#include "engine/draw/Material.h"
#include "services/core/ProfileRecords.h"

class LocalizeScrivenTelvo;

// The words and colours for the ranks of `RankLadders.h`.
namespace Ranks {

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

// True at the top tier for a player who has a position there.
bool ShowsPosition(int32_t rank, int32_t legendRank);
// The key of the rank's title; with a position it is the finished text.
std::string GetRankLabelText(int32_t rank, int32_t legendRank);
void SetRankLabel(LocalizeScrivenTelvo& label, int32_t rank, int32_t legendRank);
void SetRankLabelNoWords(LocalizeScrivenTelvo& label, int32_t rank, int32_t legendRank);
void SetRankLabelTitleOnly(LocalizeScrivenTelvo& label, int32_t rank);
// The number, or at the top tier the position.
std::string GetRankNumberText(int32_t rank, int32_t legendRank);

}  // namespace Ranks
