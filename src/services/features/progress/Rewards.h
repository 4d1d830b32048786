#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"
#include "services/features/progress/RewardRecords.h"

struct ListRewardsResponse : HTTPUtils::BaseResult {
    DESCRIBED(ListRewardsResponse, HTTPUtils::BaseResult)

    std::vector<RewardDescription> rewards;
};

// One part of a reward.
struct RewardId {
    DESCRIBED(RewardId)

    int64_t rewardId = 0;
    int32_t passIndex = 0;

    bool operator==(const RewardId&) const = default;
};

struct ClaimOptions {
    bool TellsOfFailure = true;
};

// The rewards that the player has not claimed yet, and those of the match that has just been played.
class Rewards : public BaseServicesFetch<ListRewardsResponse> {
    DESCRIBED(Rewards, PolledService)

public:
    NESTED_ENUM(MatchRewardStatus, int32_t, None, WaitingForPush, WaitingForRewards, Completed);
    NESTED_ENUM(DebugTestRewardsType, int32_t, ALL, CARDS, DECKS, ONBOARDING, PACKS, TITLES, MISC);

    // Empty until the service is ready.
    const std::vector<RewardDescription>& RewardDescriptions() const { return _document.rewards; }

    // --- Claiming: one call after another ---

    // None when the claim has failed. When the line is down, all claims that wait behind it fail, too.
    using Accepted = std::function<void(const std::optional<std::vector<AcceptRewardResult>>& results)>;
    void AcceptReward(const std::vector<RewardId>& rewardIds, Accepted callback);
    // Claims all rewards but those that the player opens by hand. The callback runs once the packages show them.
    void AcceptAllNoneContainerRewards(std::function<void()> callback, ClaimOptions options = {});
    // For testers.
    void DebugGiveTestRewards(DebugTestRewardsType type);

    // --- After a match ---

    void SetCurrentMatchIdForRewards(const std::string& matchId);
    // Asked in each frame: true for 5 seconds at most, and as long again when the client has to ask for them.
    bool WaitingOnMatchRewards();
    // The backend has told, or took too long, whether the match brings anything.
    bool ReceivedPushNotification() const { return _matchRewardStatus > MatchRewardStatus::WaitingForPush; }

    void Init() override;
    // Takes up the backend's notice whether the match brings anything.
    void HandleMatchRewards(const std::string& type, const std::string& data);
    bool ShouldAutoRefresh() const override { return !IsReady(); }
    void Abort() override;

private:
    struct Claim {
        std::vector<RewardId> _rewardIds;
        Accepted _callback;
        ClaimOptions _options = {};
    };

    std::string GetUrlPath() const override { return "list"; }
    void OnDocument() override;
    void Send(Claim claim);
    void HandleClaimed(const std::vector<AcceptRewardResult>& results, const Accepted& callback);
    void HandleFailure(const Claim& claim, bool isLost);
    void RemoveClaimed(const std::vector<RewardId>& rewardIds);
    void ClaimNext();

    ServiceAction _activeRequest;
    std::deque<Claim> _queuedClaims;

    static constexpr double MAX_MATCH_REWARD_WAIT_SECS = 5;
    std::string _currentMatchId;
    MatchRewardStatus _matchRewardStatus = MatchRewardStatus::None;
    // In real seconds; 0: nobody has asked yet.
    double _matchRewardStatusTimeoutStart = 0;
};
