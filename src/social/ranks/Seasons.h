#pragma once

#include <optional>
#include <string>

#include "services/core/ProfileRecords.h"

struct Card;

// The player's own standing in the season of a ladder.
namespace Seasons {

// None, with a logged error, for a ladder that has no season.
std::optional<SeasonRollOverStruct> GetSeasonRollOverStruct(const std::string& ratingMode);

// Rewards stay a secret until the season's last days.
bool AreTicketsPending(const SeasonRollOverStruct& season);
// The card that the season will bring; none where it brings tickets.
Ptr<Card> FindPendingCard(const SeasonRollOverStruct& season);

const std::vector<ProfileRating>& OwnRatings();
// Whether the player has played a match in the season, without which it brings nothing. The backend promises no gold to
// whoever only has a rank from an earlier one.
bool HasPlayed(const SeasonRollOverStruct& season);

}  // namespace Seasons
