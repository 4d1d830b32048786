/*
 * Fetches the schedule of daily rewards, keeps it in step with the calendar day and claims today's
 * reward. OnDocument notes the day of each fetched list, and EachFrame asks for a new one when
 * that day is over. A successful claim refreshes both the schedule and the profile.
 */
#include "services/features/progress/DailyRewards.h"

#include "services/core/ServicePlace.h"

static const ServicePlaceOf<DailyRewards> dailyRewardsPlace(ServiceEnum::DailyRewards, &ServicesManager::DailyRewards);

namespace {

struct AcceptDailyRewardResponse : HTTPUtils::BaseResult {
    DESCRIBED(AcceptDailyRewardResponse, HTTPUtils::BaseResult)

    AcceptRewardResult result;
};

DESCRIBE(AcceptDailyRewardResponse, result);

}  // namespace

DESCRIBE(ListDailyRewardsResponse, rewards);
DESCRIBE(DailyRewards) {}

// A new day begins a minute late here, because the backend's clock may be slow.
static DateTime Today() {
    // At 00:00:30 UTC this gives 23:59:30 of the day before, so the date is still the old one.
    return (DateTime::SteadyUtcNow() - TimeSpan::FromSeconds(60)).Date();
}

void DailyRewards::EachFrame() {
    if (IsReady() && _day != Today()) {
        // Set before the answer comes, or the next frames would find the old day and refresh
        // again.
        _day = Today();
        Refresh();
    }
    PolledService::EachFrame();
}

void DailyRewards::OnDocument() {
    _day = Today();
    Log::Info("Daily rewards: " + Json::Write(_document.rewards));
}

void DailyRewards::Abort() {
    PolledService::Abort();
    _acceptRequest.Abort();
}

void DailyRewards::AcceptReward(Accepted callback) {
    // Lets callers pass an empty callback, so the paths below need no check of their own.
    auto answer = [callback = std::move(callback)](const std::optional<AcceptRewardResult>& result) {
        if (callback)
            callback(result);
    };
    if (_acceptRequest.IsInFlight())
        return answer(std::nullopt);
    _acceptRequest.Post(*this, "acceptReward", HTTPUtils::EmptyBody(),
                        [this, answer](const AcceptDailyRewardResponse& response) {
                            if (response.resultCode != ResultCode::Ok) {
                                ServiceAction::ReportFailure(*this);
                                return answer(std::nullopt);
                            }
                            // Both are asked for before the caller hears of the reward.
                            Refresh();
                            ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
                            answer(response.result);
                        });
}
