#include "services/features/progress/DailyRewards.h"

#include "services/core/ServicePlace.h"

static const ServicePlaceOf<DailyRewards> place(ServiceEnum::DailyRewards, &ServicesManager::DailyRewards);

namespace {

struct AcceptDailyRewardResponse : HTTPUtils::BaseResult {
    DESCRIBED(AcceptDailyRewardResponse, HTTPUtils::BaseResult)

    DailyRewards::AcceptRewardResult result;
};

DESCRIBE(AcceptDailyRewardResponse, result);

}  // namespace

DESCRIBE(ListDailyRewardsResponse, rewards);
DESCRIBE(DailyRewards::AcceptRewardResult::ItemType, type, typeId, count, isPremium);
DESCRIBE(DailyRewards::AcceptRewardResult, xp, gold, gems, items);
DESCRIBE(DailyRewards) {}

void DailyRewards::OnResponse(const ListDailyRewardsResponse& answer) {
    if (answer.resultCode == ResultCode::Ok) {
        _rewardDescriptions = answer.rewards;
        _isReady = true;
        Log::Info("Daily rewards: " + Json::Write(_rewardDescriptions));
    }
}

void DailyRewards::ClearRewardDescriptions() {
    _rewardDescriptions.clear();
    _isReady = false;
}

void DailyRewards::Abort() {
    PolledService::Abort();
    _acceptRequest.Abort();
    ClearRewardDescriptions();
}

void DailyRewards::AcceptReward(Accepted callback) {
    auto answer = [callback = std::move(callback)](const std::optional<AcceptRewardResult>& result) {
        if (callback)
            callback(result);
    };
    if (_acceptRequest.IsInFlight() || !ServiceAction::IsAllowed(*this, {ServiceEnum::Profile}))
        return answer(std::nullopt);
    _acceptRequest.Post<AcceptDailyRewardResponse>(
        *this, "acceptReward", HTTPUtils::EmptyBody(), [this, answer](const AcceptDailyRewardResponse& response) {
            if (response.resultCode != ResultCode::Ok) {
                ServiceAction::ReportFailure(*this);
                return answer(std::nullopt);
            }
            Refresh();
            ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
            answer(response.result);
        });
}
