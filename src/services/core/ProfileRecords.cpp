#include "services/core/ProfileRecords.h"

#include "engine/GameTime.h"

DESCRIBE(ProfileRating) {
    FIELD(ratingMode);
    FIELD(rank);
    FIELD(rankStars);
    FIELD(rankSeen);
    FIELD(rankStarsSeen);
    FIELD(wins);
    FIELD(losses);
}

DESCRIBE(CollectionStat) {
    FIELD(collectionTypeName);
    FIELD(rarity);
    FIELD(numTypesOwned);
    FIELD(numTypes);
}

DESCRIBE(SeasonRollOverStruct) {
    FIELD(status);
    FIELD(ratingMode);
    FIELD(pendingGold);
    FIELD(pendingGems);
    FIELD(pendingTickets);
    FIELD(pendingCardTypeHash);
    FIELD(pendingCardCount);
    FIELD(pendingRank);
    FIELD(pendingRankStars);
    FIELD(seasonEndUnixTimeUTC);
    FIELD(monthlyPreviewUnixTimeUTC);
    FIELD(secondsUntilPreview);
    FIELD(secondsUntilEnd);
}

DESCRIBE(ProfileStruct) {
    FIELD(nickname);
    FIELD(level);
    FIELD(gold);
    FIELD(gems);
    FIELD(xp);
    FIELD(tickets);
    FIELD(onboardingProgressFlags);
    FIELD(dailyGold);
    FIELD(dailyGems);
    FIELD(ratings);
    FIELD(maxRatings);
    FIELD(collectionStats);
    FIELD(seasonRollovers);
}

DESCRIBE(SelectedItem) {
    FIELD(category);
    FIELD(selected);
}

DESCRIBE(ProfileForOuidResponse) {
    FIELD(profile);
    FIELD(categories);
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
