/*
 * Keeps the list of rewards, claims them one request at a time and tells whether the rewards of
 * the last match are still awaited. Claims go through Send, which posts one or queues it while
 * another is in flight; the handlers of the answer end in ClaimNext, which takes up the queue. A
 * successful claim is removed from the list and from queued claims before anyone is told. The wait
 * after a match is moved on by the push notice, the next list and the timeouts in
 * WaitingOnMatchRewards.
 */
#include "services/features/progress/Rewards.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "base/Format.h"
#include "engine/GameTime.h"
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
    // This push names a match and moves the wait for its rewards on, while the other one merely
    // causes a fetch.
    PubSub::AddPushHandler("matchrewards", this, &Rewards::HandleMatchRewards);
    PubSub::AddPushHandler("rewards", this, [this](auto&&...) { Refresh(); });
}

void Rewards::OnDocument() {
    // A list that comes while the status is still WaitingForPush does not end the wait, as it may
    // be older than the rewards.
    if (_matchRewardStatus == MatchRewardStatus::WaitingForRewards)
        _matchRewardStatus = MatchRewardStatus::Completed;
}

void Rewards::Abort() {
    PolledService::Abort();
    _activeRequest.Abort();
    _currentMatchId.clear();
    _matchRewardStatus = MatchRewardStatus::None;
    _matchRewardStatusTimeoutStart = 0;
    // The queue is emptied before the callbacks run. One that claims again adds to the new queue,
    // not to the one being walked through.
    for (const Claim& claim : std::exchange(_queuedClaims, {}))
        claim._callback(std::nullopt);
}

// --- Claiming ---

// A run that is over stays until all its rewards are claimed.
static bool IsRunWaitingForClaims() {
    return std::ranges::any_of(std::array{ArenaType::Solo, ArenaType::Versus}, [](ArenaType type) {
        Ptr<ArenaClientInstance> run = ServicesManager::Instance()->Arena->FindRun(type);
        // There may be no run of that type.
        return run && run->hasRewards;
    });
}

void Rewards::AcceptReward(const std::vector<RewardId>& rewardIds, Accepted callback) {
    Send({._rewardIds = rewardIds, ._callback = std::move(callback)});
}

void Rewards::Send(Claim claim) {
    if (_activeRequest.IsInFlight())
        return _queuedClaims.push_back(std::move(claim));

    std::string ids;
    // Only for the log: rewards 5 and 9 give "5, 9, ". A reward with two parts in the claim
    // appears twice.
    for (const RewardId& id : claim._rewardIds)
        ids += std::to_string(id.rewardId) + ", ";
    Log::Info(Format("AcceptReward Start {0} ({1})", GameTime::Now(), ids));
    auto services = ServicesManager::Instance();
    // The handler holds copies of the claim and the ids, because it runs after this method has
    // returned.
    _activeRequest.Post(*this, "acceptReward", AcceptRewardRequest{services->LocalizedLanguage(), claim._rewardIds},
                        [=, this](const AcceptRewardResponse& answer) {
                            Log::Info(Format("AcceptReward End {0} ({1})", GameTime::Now(), ids));
                            if (answer.resultCode != ResultCode::Ok)
                                return HandleFailure(claim, HTTPUtils::IsAnswerLost(answer.resultCode));
                            // Has to precede HandleClaimed, whose callback may open a screen that
                            // reads the list, and whose ClaimNext sends queued claims that may
                            // name the same parts.
                            RemoveClaimed(claim._rewardIds);
                            HandleClaimed(answer.results, claim._callback);
                        });
}

void Rewards::HandleClaimed(const std::vector<AcceptRewardResult>& results, const Accepted& callback) {
    Refresh();
    for (ServiceEnum changed : {ServiceEnum::Profile, ServiceEnum::GenericInventory, ServiceEnum::Packages})
        ServicesManager::Instance()->RefreshService(changed);
    // The arena is fetched only when a finished run still has rewards, since this claim may have
    // been its last.
    if (IsRunWaitingForClaims())
        ServicesManager::Instance()->RefreshService(ServiceEnum::Arena);
    // A claim made by the callback goes ahead of the queue if it is sent at once; ClaimNext then
    // finds it in flight and sends nothing.
    callback(results);
    ClaimNext();
}

void Rewards::HandleFailure(const Claim& claim, bool isLost) {
    std::deque<Claim> failed{claim};
    // Say A was sent while B and C wait. If the answer to A is lost, all three get none, instead
    // of B and C being tried in turn. If A is refused, only A fails and B is sent next.
    if (isLost)
        std::ranges::move(std::exchange(_queuedClaims, {}), std::back_inserter(failed));
    for (const Claim& each : failed)
        each._callback(std::nullopt);
    // One report covers the whole group, and a single claim that wants it is enough.
    if (std::ranges::any_of(failed, [](const Claim& each) { return each._options.TellsOfFailure; }))
        ServiceAction::ReportFailure(*this);
    else
        ServiceAction::RefreshAfterFailure(*this);
    // After a lost answer, the queue holds at most what the callbacks have just added.
    ClaimNext();
}

// Takes claimed rewards off the list at once. Another screen would claim them again and be refused.
void Rewards::RemoveClaimed(const std::vector<RewardId>& rewardIds) {
    NoteChange();
    auto isClaimed = [&](const RewardId& id) { return std::ranges::count(rewardIds, id) != 0; };
    std::erase_if(_document.rewards, [&](RewardDescription& reward) {
        for (RewardPassDescription& pass : reward.rewardPasses)
            pass.claimed |= isClaimed({.rewardId = reward.rewardId, .passIndex = pass.rewardPassIndex});
        // Also true for a reward without parts, which is therefore removed as well.
        return std::ranges::all_of(reward.rewardPasses, &RewardPassDescription::claimed);
    });
    // This may leave a queued claim with no ids; ClaimNext answers it without a request.
    for (Claim& claim : _queuedClaims)
        std::erase_if(claim._rewardIds, isClaimed);
}

// Sends the next claim. When the service refuses it at once, the following one is sent.
void Rewards::ClaimNext() {
    // Ends as soon as Send has a request in flight, whose answer leads back here.
    while (!_queuedClaims.empty() && !_activeRequest.IsInFlight()) {
        Claim next = std::move(_queuedClaims.front());
        // Taken out before its callback runs, which may itself add claims.
        _queuedClaims.pop_front();
        // Earlier claims have already brought these parts, so this counts as a success with no
        // results, not as a failure.
        if (next._rewardIds.empty())
            next._callback(std::vector<AcceptRewardResult>());
        else
            Send(std::move(next));
    }
}

void Rewards::AcceptAllNoneContainerRewards(std::function<void()> callback, ClaimOptions options) {
    std::vector<RewardId> ids;
    for (const RewardDescription& reward : _document.rewards) {
        // The window of quests hands these over itself.
        if (reward.source == RewardSource::Quest)
            continue;
        for (const RewardPassDescription& pass : reward.rewardPasses) {
            // Parts that come in a container are left for a claim of their own, even when other
            // parts of the same reward are taken here.
            if (!pass.claimed && pass.rewardContainerType == RewardContainerType::None)
                ids.push_back({reward.rewardId, pass.rewardPassIndex});
        }
    }
    if (ids.empty())
        return callback();
    auto claimed = [callback](const auto& results) {
        // The callback carries no result, so a caller who waits for the end goes on after a
        // failure too.
        if (!results) {
            Log::Warning("Containerless rewards claim came back with null");
            return callback();
        }
        Log::Info("Containerless rewards claimed.");
        // Handed to the refresh instead of being called here, so that the caller goes on after the
        // packages are refreshed.
        ServicesManager::Instance()->RefreshService(ServiceEnum::Packages, callback);
    };
    Send({._rewardIds = ids, ._callback = claimed, ._options = options});
}

void Rewards::DebugGiveTestRewards(DebugTestRewardsType type) {
    Post("debugGiveRewards", DebugGiveTestRewardsRequest{ToString(type)}, [this](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode == ResultCode::Ok)
            Refresh();
    });
}

// --- After a match ---

void Rewards::SetCurrentMatchIdForRewards(const std::string& matchId) {
    // Call this before the notice for the match can arrive, because HandleMatchRewards drops
    // notices for any other id. Zero means that the timeout has not started.
    _currentMatchId = matchId;
    _matchRewardStatus = MatchRewardStatus::WaitingForPush;
    _matchRewardStatusTimeoutStart = 0;
}

void Rewards::HandleMatchRewards(const std::string&, const std::string& data) {
    Log::Info("Received matchrewards push notification");
    auto notice = Json::Read<MatchRewardsNotice>(data);
    // The notice is about an older match, for whose rewards nobody waits any more.
    if (_currentMatchId.empty() || notice.matchId != _currentMatchId)
        return;
    // A notice without rewards ends the wait at once. Otherwise the list fetched below ends it, in
    // OnDocument.
    _matchRewardStatus = notice.receivedRewards ? MatchRewardStatus::WaitingForRewards : MatchRewardStatus::Completed;
    if (notice.receivedRewards)
        Refresh();
}

// Meant to be called repeatedly while waiting, since the timeouts are noticed only here. The clock
// starts with the first call, not with SetCurrentMatchIdForRewards.
bool Rewards::WaitingOnMatchRewards() {
    if (_currentMatchId.empty() || _matchRewardStatus == MatchRewardStatus::Completed)
        return false;
    double now = GameTime::RealSinceStart();
    if (_matchRewardStatusTimeoutStart == 0)
        _matchRewardStatusTimeoutStart = now;
    if (now - _matchRewardStatusTimeoutStart <= MAX_MATCH_REWARD_WAIT_SECS)
        return true;
    Log::Warning("Timeout on match reward wait");
    // Gives the fetch below a full period of its own. With a limit of L seconds and a first call
    // at 100, a missing notice is given up after 100 + L; the clock then starts anew with the next
    // call, and after another L the wait ends even without a list. A notice that does arrive
    // leaves the clock running.
    _matchRewardStatusTimeoutStart = 0;
    // Without a notice the rewards may exist all the same, so the list is fetched.
    const bool asksForThem = _matchRewardStatus == MatchRewardStatus::WaitingForPush;
    _matchRewardStatus = asksForThem ? MatchRewardStatus::WaitingForRewards : MatchRewardStatus::Completed;
    if (asksForThem)
        Refresh();
    return asksForThem;
}
