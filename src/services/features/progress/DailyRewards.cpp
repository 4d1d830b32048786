#include "services/features/progress/DailyRewards.h"

#include <algorithm>

#include "services/core/LostAnswer.h"
#include "services/core/ServicePlace.h"
#include "services/features/collection/CollectionBefore.h"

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

void DailyRewards::OnDocument() {
    Log::Info("Daily rewards: " + Json::Write(_document.rewards));
}

void DailyRewards::Abort() {
    PolledService::Abort();
    _acceptRequest.Abort();
}

void DailyRewards::AcceptReward(Accepted callback) {
    auto answer = [callback = std::move(callback)](const std::optional<AcceptRewardResult>& result) {
        if (callback)
            callback(result);
    };
    if (_acceptRequest.IsInFlight() || !ServiceAction::IsAllowed(*this, {ServiceEnum::Profile}))
        return answer(std::nullopt);
    _acceptRequest.Post(*this, "acceptReward", HTTPUtils::EmptyBody(),
                        [this, answer, before = CollectionBefore()](const AcceptDailyRewardResponse& response) {
                            if (HTTPUtils::IsAnswerLost(response.resultCode))
                                return HandleLostAnswer(before, answer);
                            if (response.resultCode != ResultCode::Ok) {
                                ServiceAction::ReportFailure(*this);
                                return answer(std::nullopt);
                            }
                            Refresh();
                            ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
                            answer(response.result);
                        });
}

// The calendar tells whether today's reward was given.
void DailyRewards::HandleLostAnswer(const CollectionBefore& before, const Accepted& callback) {
    LostAnswer::AskAgain(*this, [=, this] {
        if (std::ranges::none_of(_document.rewards, &DailyRewardDescription::deliveredToday)) {
            ServiceAction::ReportFailure(*this);
            return callback(std::nullopt);
        }
        ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
        before.FindNewCards(ResultCode::HTTPError, [callback](const CollectionBefore::NewCards& cards) {
            AcceptRewardResult result;
            for (const auto& [typeHash, isPremium] : cards)
                result.items.push_back({.type = "card", .typeId = typeHash, .count = 1, .isPremium = isPremium});
            callback(result);
        });
    });
}
