/*
 * Ties the profile's fields to the names they are described by, and counts a season's remaining
 * seconds down on the client.
 */
#include "services/core/ProfileRecords.h"

DESCRIBE(ProfileRating, ratingMode, rank, rankStars, rankSeen, rankStarsSeen, wins, losses);
DESCRIBE(CollectionStat, collectionTypeName, rarity, numTypesOwned, numTypes);
// `_timeCreated` is left out, as the client sets it itself.
DESCRIBE(SeasonRollOverStruct, status, ratingMode, pendingGold, pendingGems, pendingTickets, pendingCardTypeHash,
         pendingCardCount, pendingRank, pendingRankStars, seasonEndUnixTimeUTC, monthlyPreviewUnixTimeUTC,
         secondsUntilPreview, secondsUntilEnd);
DESCRIBE(ProfileStruct, nickname, level, gold, gems, xp, tickets, onboardingProgressFlags, dailyGold, dailyGems,
         ratings, maxRatings, collectionStats, seasonRollovers);
DESCRIBE(SelectedItem, category, selected);
DESCRIBE(ProfileForOuidResponse, profile, categories);

void SeasonRollOverStruct::SetTimeCreated() {
    _timeCreated = DateTime::SteadyUtcNow();
}

// With `secondsUntilPreview` at 3600, the result is 3510 after 90 seconds. It turns negative once
// the moment has passed, and fractions are cut off.
int32_t SeasonRollOverStruct::SecondsUntilSeasonPreview() const {
    return static_cast<int32_t>(secondsUntilPreview - (DateTime::SteadyUtcNow() - _timeCreated).TotalSeconds());
}

int32_t SeasonRollOverStruct::SecondsUntilSeasonEnd() const {
    return static_cast<int32_t>(secondsUntilEnd - (DateTime::SteadyUtcNow() - _timeCreated).TotalSeconds());
}
