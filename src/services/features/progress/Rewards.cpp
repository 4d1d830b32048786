#include "services/features/progress/Rewards.h"

#include <algorithm>
#include <array>
#include <utility>

#include "base/Format.h"
#include "base/MurmurHash3.h"
#include "engine/GameTime.h"
#include "services/core/LostAnswer.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/features/matches/Arena.h"

static const ServicePlaceOf<Rewards> rewardsPlace(ServiceEnum::Rewards, &ServicesManager::Rewards);

namespace {

struct AcceptRewardRequest {
    DESCRIBED(AcceptRewardRequest)

    std::string lang;
    std::vector<RewardId> rewards;
};

struct AcceptRewardResponse : HTTPUtils::BaseResult {
    DESCRIBED(AcceptRewardResponse, HTTPUtils::BaseResult)

    std::vector<AcceptRewardResult> results;
};

struct MatchRewardsNotice {
    DESCRIBED(MatchRewardsNotice)

    bool receivedRewards = false;
    std::string matchId;
};

struct DebugGiveTestRewardsRequest {
    DESCRIBED(DebugGiveTestRewardsRequest)

    std::string debugRewardType;
};

DESCRIBE(AcceptRewardRequest, lang, rewards);
DESCRIBE(AcceptRewardResponse, results);
DESCRIBE(MatchRewardsNotice, receivedRewards, matchId);
DESCRIBE(DebugGiveTestRewardsRequest, debugRewardType);

}  // namespace

DESCRIBE(ListRewardsResponse, rewards);
DESCRIBE(RewardId, rewardId, passIndex);
DESCRIBE(Rewards) {}

// --- The list ---

void Rewards::Init() {
    PubSub::AddPushHandler("matchrewards", this, &Rewards::HandleMatchRewards);
    PubSub::AddPushHandler("rewards", this, [this](auto&&...) { Refresh(); });
}

void Rewards::OnDocument() {
    if (_matchRewardStatus == MatchRewardStatus::WaitingForRewards)
        _matchRewardStatus = MatchRewardStatus::Completed;
}

void Rewards::Abort() {
    PolledService::Abort();
    _activeRequest.Abort();
    _currentMatchId.clear();
    _matchRewardStatus = MatchRewardStatus::None;
    _matchRewardStatusTimeoutStart = 0;
    for (const QueuedClaim& claim : std::exchange(_acceptRewardQueuedRequest, {}))
        claim._callback(std::nullopt);
}

// --- Claiming ---

// A run that is over stays until all its rewards are claimed.
static bool IsRunWaitingForClaims() {
    return std::ranges::any_of(std::array{ArenaType::Solo, ArenaType::Versus}, [](ArenaType type) {
        Ptr<ArenaClientInstance> run = ServicesManager::Instance()->Arena->FindRun(type);
        return run && run->hasRewards;
    });
}

void Rewards::AcceptReward(const std::vector<RewardId>& rewardIds, Accepted callback) {
    if (_activeRequest.IsInFlight())
        return _acceptRewardQueuedRequest.push_back({rewardIds, std::move(callback)});
    if (!ServiceAction::IsAllowed(*this, {ServiceEnum::Profile, ServiceEnum::GenericInventory, ServiceEnum::Packages}))
        return callback(std::nullopt);

    std::string ids;
    for (const RewardId& id : rewardIds)
        ids += std::to_string(id.rewardId) + ", ";
    Log::Info(Format("AcceptReward Start {0} ({1})", GameTime::Now(), ids));
    auto services = ServicesManager::Instance();
    _activeRequest.Post(
        *this, "acceptReward", AcceptRewardRequest{services->LocalizedLanguage(), rewardIds},
        [=, this, before = CollectionBefore(), claimed = FindUnclaimed(rewardIds)](const AcceptRewardResponse& answer) {
            Log::Info(Format("AcceptReward End {0} ({1})", GameTime::Now(), ids));
            if (answer.resultCode == ResultCode::Ok)
                return HandleClaimed(answer.results, callback);
            if (!HTTPUtils::IsAnswerLost(answer.resultCode) || AuthToken().empty())
                return HandleFailure(callback);
            Answer<CollectionBefore::NewCards> cards;
            before.FindNewCards(answer.resultCode, cards);
            StartRoutine(HandleLostAnswer(rewardIds, claimed, cards, callback));
        });
}

// What the new list lacks was claimed. The player waits, so the list comes beside the cards.
Routine Rewards::HandleLostAnswer(std::vector<RewardId> rewardIds, std::vector<RewardPassDescription> claimed,
                                  Answer<CollectionBefore::NewCards> cards, Accepted callback) {
    Answer<> listed;
    LostAnswer::AskAgain(*this, listed);
    co_await listed;
    co_await cards;
    if (Status() != StatusType::FetchSuccessful || claimed.empty() || !FindUnclaimed(rewardIds).empty())
        co_return HandleFailure(callback);
    HandleClaimed(ResultsOf(claimed, cards.Value()), callback);
}

void Rewards::HandleClaimed(const std::vector<AcceptRewardResult>& results, const Accepted& callback) {
    Refresh();
    for (ServiceEnum changed : {ServiceEnum::Profile, ServiceEnum::GenericInventory, ServiceEnum::Packages})
        ServicesManager::Instance()->RefreshService(changed);
    if (IsRunWaitingForClaims())
        ServicesManager::Instance()->RefreshService(ServiceEnum::Arena);
    callback(results);
    ClaimNext();
}

void Rewards::HandleFailure(const Accepted& callback) {
    callback(std::nullopt);
    ServiceAction::ReportFailure(*this);
    ClaimNext();
}

std::vector<RewardPassDescription> Rewards::FindUnclaimed(const std::vector<RewardId>& rewardIds) const {
    std::vector<RewardPassDescription> found;
    for (const RewardDescription& reward : _document.rewards) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            bool isMeant = std::ranges::any_of(rewardIds, [&](const RewardId& id) {
                return id.rewardId == reward.rewardId && id.passIndex == pass.rewardPassIndex;
            });
            if (isMeant && !pass.claimed)
                found.push_back(pass);
        }
    }
    return found;
}

// As far as it can be told without the answer: the first part has all the cards.
std::vector<AcceptRewardResult> Rewards::ResultsOf(const std::vector<RewardPassDescription>& claimed,
                                                   const CollectionBefore::NewCards& cards) {
    std::vector<AcceptRewardResult> results;
    for (const RewardPassDescription& pass : claimed)
        results.push_back({.bundleTypeHash = MurmurHash3::Hash(pass.bundleKey),
                           .bundleCount = pass.bundleCount,
                           .xp = pass.xp,
                           .gold = pass.gold,
                           .gems = pass.gems,
                           .tickets = pass.tickets});
    for (const auto& [typeHash, isPremium] : cards)
        results.front().items.push_back({.type = "card", .typeId = typeHash, .count = 1, .isPremium = isPremium});
    return results;
}

// Several when some are refused.
void Rewards::ClaimNext() {
    while (!_acceptRewardQueuedRequest.empty() && !_activeRequest.IsInFlight()) {
        QueuedClaim next = std::move(_acceptRewardQueuedRequest.front());
        _acceptRewardQueuedRequest.pop_front();
        AcceptReward(next._rewardIds, std::move(next._callback));
    }
}

void Rewards::AcceptAllNoneContainerRewards(std::function<void()> callback) {
    std::vector<RewardId> ids;
    for (const RewardDescription& reward : _document.rewards) {
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            if (!pass.claimed && pass.rewardContainerType == RewardContainerType::None)
                ids.push_back({reward.rewardId, pass.rewardPassIndex});
        }
    }
    if (ids.empty())
        return callback();
    AcceptReward(ids, [callback](const auto& results) {
        if (!results) {
            Log::Warning("Containerless rewards claim came back with null");
            return callback();
        }
        Log::Info("Containerless rewards claimed.");
        ServicesManager::Instance()->RefreshService(ServiceEnum::Packages, callback);
    });
}

void Rewards::DebugGiveTestRewards(DebugTestRewardsType type) {
    Post("debugGiveRewards", DebugGiveTestRewardsRequest{ToString(type)}, [this](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode == ResultCode::Ok)
            Refresh();
    });
}

// --- After a match ---

void Rewards::SetCurrentMatchIdForRewards(const std::string& matchId) {
    _currentMatchId = matchId;
    _matchRewardStatus = MatchRewardStatus::WaitingForPush;
    _matchRewardStatusTimeoutStart = 0;
}

void Rewards::HandleMatchRewards(const std::string&, const std::string& data) {
    Log::Info("Received matchrewards push notification");
    auto notice = Json::Read<MatchRewardsNotice>(data);
    // Of an older match.
    if (_currentMatchId.empty() || notice.matchId != _currentMatchId)
        return;
    _matchRewardStatus = notice.receivedRewards ? MatchRewardStatus::WaitingForRewards : MatchRewardStatus::Completed;
    if (notice.receivedRewards)
        Refresh();
}

bool Rewards::WaitingOnMatchRewards() {
    if (_currentMatchId.empty() || _matchRewardStatus == MatchRewardStatus::Completed)
        return false;
    double now = GameTime::RealSinceStart();
    if (_matchRewardStatusTimeoutStart == 0)
        _matchRewardStatusTimeoutStart = now;
    if (now - _matchRewardStatusTimeoutStart <= MAX_MATCH_REWARD_WAIT_SECS)
        return true;
    Log::Warning("Timeout on match reward wait");
    _matchRewardStatus = MatchRewardStatus::Completed;
    _matchRewardStatusTimeoutStart = 0;
    return false;
}
