#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/DateTime.h"
#include "services/core/HTTPUtils.h"

// A player's profile as the backend sends it. The service that keeps it lives on a later floor.

struct ProfileRating {
    DESCRIBED(ProfileRating)

    // The ladder, such as "rankedPvP".
    std::string ratingMode;
    int32_t rank = 0;
    int32_t rankStars = 0;
    // What the player was shown last.
    int32_t rankSeen = 0;
    int32_t rankStarsSeen = 0;
    int32_t wins = 0;
    int32_t losses = 0;
};

struct CollectionStat {
    DESCRIBED(CollectionStat)

    std::string collectionTypeName;
    std::string rarity;
    int32_t numTypesOwned = 0;
    int32_t numTypes = 0;
};

ENUM(RolloverStatus, int32_t, None, Soon, Ready);

// The end of a season on one ladder.
struct SeasonRollOverStruct {
    DESCRIBED(SeasonRollOverStruct)

    RolloverStatus status = RolloverStatus::None;
    std::string ratingMode;
    int32_t pendingGold = 0;
    int32_t pendingGems = 0;
    int32_t pendingTickets = 0;
    int32_t pendingCardTypeHash = 0;
    int32_t pendingCardCount = 0;
    int32_t pendingRank = 0;
    int32_t pendingRankStars = 0;
    int64_t seasonEndUnixTimeUTC = 0;
    int64_t monthlyPreviewUnixTimeUTC = 0;
    int32_t secondsUntilPreview = 0;
    int32_t secondsUntilEnd = 0;

    void SetTimeCreated();
    // Both count from `SetTimeCreated` on, which is called when the record comes in.
    int32_t SecondsUntilSeasonPreview() const;
    int32_t SecondsUntilSeasonEnd() const;

private:
    DateTime _timeCreated;
};

struct ProfileStruct {
    DESCRIBED(ProfileStruct)

    std::string nickname;
    int32_t level = 0;
    int32_t gold = 0;
    int32_t gems = 0;
    int32_t xp = 0;
    int32_t tickets = 0;
    // The bits of OnboardingProgressType.
    int64_t onboardingProgressFlags = 0;
    int32_t dailyGold = 0;
    int32_t dailyGems = 0;
    std::vector<ProfileRating> ratings;
    std::vector<ProfileRating> maxRatings;
    std::vector<CollectionStat> collectionStats;
    std::optional<std::vector<SeasonRollOverStruct>> seasonRollovers;
};

// What the player has chosen in one cosmetic category.
struct SelectedItem {
    DESCRIBED(SelectedItem)

    std::string category;
    std::string selected;
};

struct ProfileForOuidResponse : HTTPUtils::BaseResult {
    DESCRIBED(ProfileForOuidResponse, HTTPUtils::BaseResult)

    ProfileStruct profile;
    std::vector<SelectedItem> categories;
};
