#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/DateTime.h"
#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"
#include "services/features/progress/DailyRewardDescription.h"
#include "services/features/progress/RewardRecords.h"

struct ListDailyRewardsResponse : HTTPUtils::BaseResult {
    DESCRIBED(ListDailyRewardsResponse, HTTPUtils::BaseResult)

    std::vector<DailyRewardDescription> rewards;
};

// What players get for coming back each day.
class DailyRewards : public BaseServicesFetch<ListDailyRewardsResponse> {
    DESCRIBED(DailyRewards, PolledService)

public:
    // Empty until the service is ready.
    const std::vector<DailyRewardDescription>& RewardDescriptions() const { return _document.rewards; }
    // Forgets the schedule, which is then fetched anew.
    void ClearRewardDescriptions() { ForgetDocument(); }

    using AcceptRewardResult = ::AcceptRewardResult;
    // Today's reward. None when that failed, or while it is being claimed already.
    using Accepted = std::function<void(const std::optional<AcceptRewardResult>& result)>;
    void AcceptReward(Accepted callback);

    bool ShouldAutoRefresh() const override { return !IsReady(); }
    void Abort() override;

private:
    std::string GetUrlPath() const override { return "list"; }
    void OnDocument() override;
    void EachFrame() override;

    // The day for which the list was fetched.
    DateTime _day;
    ServiceAction _acceptRequest;
};
