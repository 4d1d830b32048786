#include "services/core/ProfileRecords.h"

#include "engine/GameTime.h"

DESCRIBE(ProfileRating) {
    FIELDS(ratingMode, rank, rankStars, rankSeen, rankStarsSeen, wins, losses);
}

DESCRIBE(CollectionStat) {
    FIELDS(collectionTypeName, rarity, numTypesOwned, numTypes);
}

DESCRIBE(SeasonRollOverStruct) {
    FIELDS(status, ratingMode, pendingGold, pendingGems, pendingTickets, pendingCardTypeHash, pendingCardCount,
           pendingRank, pendingRankStars, seasonEndUnixTimeUTC, monthlyPreviewUnixTimeUTC, secondsUntilPreview,
           secondsUntilEnd);
}

DESCRIBE(ProfileStruct) {
    FIELDS(nickname, level, gold, gems, xp, tickets, onboardingProgressFlags, dailyGold, dailyGems, ratings, maxRatings,
           collectionStats, seasonRollovers);
}

DESCRIBE(SelectedItem) {
    FIELDS(category, selected);
}

DESCRIBE(ProfileForOuidResponse) {
    FIELDS(profile, categories);
}

void SeasonRollOverStruct::SetTimeCreated() {
    _timeCreated = GameTime::RealSinceStart();
}

int32_t SeasonRollOverStruct::SecondsUntilSeasonPreview() const {
    return static_cast<int32_t>(secondsUntilPreview - (GameTime::RealSinceStart() - _timeCreated));
}

int32_t SeasonRollOverStruct::SecondsUntilSeasonEnd() const {
    return static_cast<int32_t>(secondsUntilEnd - (GameTime::RealSinceStart() - _timeCreated));
}
