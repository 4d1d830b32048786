#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"
#include "services/features/progress/DailyRewardDescription.h"

class CollectionBefore;

struct ListDailyRewardsResponse : HTTPUtils::BaseResult {
    DESCRIBED(ListDailyRewardsResponse, HTTPUtils::BaseResult)

    std::vector<DailyRewardDescription> rewards;
};

// What players get for coming back each day.
class DailyRewards : public BaseServicesFetch<ListDailyRewardsResponse> {
    DESCRIBED(DailyRewards, PolledService)

public:
    // A schedule is here.
    bool IsReady() const { return _isReady; }
    // Empty until then.
    const std::vector<DailyRewardDescription>& RewardDescriptions() const { return _rewardDescriptions; }
    // It is fetched anew.
    void ClearRewardDescriptions();

    // What was added to the account.
    struct AcceptRewardResult {
        DESCRIBED(AcceptRewardResult)

        struct ItemType {
            DESCRIBED(ItemType)

            std::string type;
            int32_t typeId = 0;
            int32_t count = 0;
            bool isPremium = false;
        };

        int32_t xp = 0;
        int32_t gold = 0;
        int32_t gems = 0;
        std::vector<ItemType> items;
    };
    // Today's reward. None when that failed, or while it is being claimed already.
    using Accepted = std::function<void(const std::optional<AcceptRewardResult>& result)>;
    void AcceptReward(Accepted callback);

    ServiceEnum GetServiceEnum() const override { return ServiceEnum::DailyRewards; }
    bool ShouldAutoRefresh() const override { return !_isReady; }
    void Abort() override;

private:
    std::string GetUrlPath() const override { return "list"; }
    void OnResponse(const ListDailyRewardsResponse& answer) override;
    void HandleLostAnswer(const CollectionBefore& before, const Accepted& callback);

    std::vector<DailyRewardDescription> _rewardDescriptions;
    bool _isReady = false;
    ServiceAction _acceptRequest;
};
