/*
 * Answers questions about the player's season from the profile that ServicesManager holds. A
 * caller first fetches the season of a rating mode, then passes that record to the other
 * functions. Nothing is cached here, so the answers about ratings follow the profile as it is at
 * the call.
 */
#include "social/ranks/Seasons.h"

#include "base/Lists.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"

std::optional<SeasonRollOverStruct> Seasons::GetSeasonRollOverStruct(const std::string& ratingMode) {
    const auto& seasons = ServicesManager::Instance()->Profile->ProfileDescription().seasonRollovers;
    if (!seasons) {
        Log::Error("RankedResultWin.GetSeasonRollOverStruct() ProfileStruct has null list for seasonRollovers.");
        return std::nullopt;
    }
    // The first entry of the mode wins, and it is returned as a copy.
    if (auto found = std::ranges::find(*seasons, ratingMode, &SeasonRollOverStruct::ratingMode);
        found != seasons->end())
        return *found;
    Log::Error("RankedResultWin.GetSeasonRollOverStruct() failed to find a SeasonRolloverStruct with ratingMode:" +
               ratingMode);
    return std::nullopt;
}

bool Seasons::AreTicketsPending(const SeasonRollOverStruct& season) {
    return season.status == RolloverStatus::Soon && season.pendingTickets > 0;
}

Ptr<Card> Seasons::FindPendingCard(const SeasonRollOverStruct& season) {
    // A hash of 0 means that no card is known. Tickets go first: with 5 tickets pending, a known
    // card is still not reported.
    const bool isKnown = season.status == RolloverStatus::Soon && season.pendingCardTypeHash != 0;
    return isKnown && !AreTicketsPending(season) ? GameManager::Instance().GetCard(season.pendingCardTypeHash)
                                                 : nullptr;
}

const std::vector<ProfileRating>& Seasons::OwnRatings() {
    return ServicesManager::Instance()->Profile->ProfileDescription().ratings;
}

bool Seasons::HasPlayed(const SeasonRollOverStruct& season) {
    return season.pendingGold > 0 && Lists::Contains(OwnRatings(), season.ratingMode, &ProfileRating::ratingMode);
}
