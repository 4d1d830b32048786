#include "match/session/ChallengeFlow.h"

#include <algorithm>
#include <array>

#include "base/JsonValue.h"
#include "engine/Bound.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Friends.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"

DESCRIBE(ChallengeFlow) {}

namespace {

constexpr int64_t TimeoutMilliseconds = 60'000;

// What ends a challenge, and what the player is told.
constexpr std::pair<std::string_view, const char*> Reasons[] = {
    {"decline", "social.friendchallenge.rejected.body.label"},
    {"cancel", "social.friendchallenge.challengercanceled.label"},
    {"busy", "social.friendchallenge.generic.error"},
    {"locked", "social.friendchallenge.friendintrolocked.label"}};

// Empty for a message that ends none.
std::string ReasonOf(const std::string& type) {
    const auto* reason = std::ranges::find(Reasons, type, &std::pair<std::string_view, const char*>::first);
    return reason == std::end(Reasons) ? "" : reason->second;
}

bool HasFinishedFirstRun() {
    using enum Profile::OnboardingProgressType;
    return std::ranges::all_of(std::array{HasUnlockedMenu, IsShopTutorialComplete, IsPackOpenTutorialComplete},
                               [](auto step) { return Services().Profile->HasOnboardingProgress(step); });
}

bool IsOutsideOfMatch() {
    return GameNetworkManager::Instance()->IsOutsideOfMatch();
}

}  // namespace

void ChallengeFlow::OnRegistration() {
    PubSub::AddPushHandler("challenge", this, &ChallengeFlow::HandleChallengePush);
}

// --- Beginning ---

void ChallengeFlow::Begin(const std::string& ouid, Phase phase) {
    _phase = phase;
    _inChallengeFlowWithOuid = ouid;
}

void ChallengeFlow::ShowPlayWinForChallenge(const std::string& ouid, bool useTurnTimers) {
    _useChallengeTurnTimers = useTurnTimers;
    Begin(ouid, Phase::Choosing);
    OnEntered();
    OnChoosing();
}

void ChallengeFlow::ReEnterChallengePlayWin() {
    if (IsChoiceOpen())
        OnChoosing();
}

// The match may begin before the answer to its request has come.
bool ChallengeFlow::IsChoiceOpen() const {
    return _phase == Phase::Choosing && IsOutsideOfMatch();
}

void ChallengeFlow::HandleChallengeSent() {
    if (_phase != Phase::Choosing)
        return;
    _phase = Phase::Sent;
    _request = {Services().Matching->CurrentMatchRequestId(), _inChallengeFlowWithOuid};
    _challengeTimer.Restart();
}

// --- Messages of the other side ---

void ChallengeFlow::HandleChallengePush(const std::string&, const std::string& payload) {
    const JsonValue message = JsonValue::Parse(payload);
    StartRoutine(Hear({message["ouid"].AsText(), message["type"].AsText()}));
}

Routine ChallengeFlow::Hear(ChallengeMessage message) {
    co_await Services().Friends->WaitToKnow(message.ouid);
    HandleChallengeMessage(message);
}

void ChallengeFlow::OnChallengeMatchmakingError(ResultCode resultCode) {
    if (resultCode == ResultCode::ChallengeFriendInMatch)
        HandleChallengeMessage({_inChallengeFlowWithOuid, "busy"});
    else
        HandleFlowCancelled();
}

void ChallengeFlow::HandleChallengeMessage(const ChallengeMessage& message) {
    if (message.ouid.empty())
        return;
    const std::string reason = ReasonOf(message.type);
    const bool isOfThisChallenge = message.ouid == _inChallengeFlowWithOuid;
    // The match of this challenge is announced, and nothing ends the challenge any more.
    if (isOfThisChallenge && !IsOutsideOfMatch())
        return;
    // Messages of this challenge are heard wherever the player is by now, or its windows would stay open.
    if (const char* refusal = isOfThisChallenge ? nullptr : FindRefusal(message.ouid)) {
        // Two players who both refuse would answer each other's refusals for ever.
        if (message.type == "request" || message.type == "accept")
            Services().Matching->MatchChallengeRespond(message.ouid, refusal);
        return;
    }
    if (message.type == "request")
        HandleChallengeRequest(message.ouid);
    else if (!reason.empty())
        HandleChallengeEnded(message, reason);
    else if (message.type == "accept" && isOfThisChallenge)
        _challengeTimer.Restart();
}

// None when the player takes messages of that sender.
const char* ChallengeFlow::FindRefusal(const std::string& ouid) const {
    if (!HasFinishedFirstRun())
        return "locked";
    // Only testers are challenged by strangers.
    if (!InValidChallengeState() || (!Services().Friends->Find(ouid) && !ServicesManager::AllowTP()))
        return "busy";
    return nullptr;
}

// True when the state is a valid one.
bool ChallengeFlow::InValidChallengeState() const {
    const Presence::State& state = Services().Presence->GetState();
    return (!state.DoNotDisturb || _phase != Phase::None) && Presence::CanAcceptChallenge(state);
}

void ChallengeFlow::HandleChallengeRequest(const std::string& ouid) {
    if (_phase != Phase::None || Services().Matching->IsLocalPlayerMatching() || !IsOutsideOfMatch() ||
        !OnAsked.HasHandlers())
        return Services().Matching->MatchChallengeRespond(ouid, "busy");
    Begin(ouid, Phase::Asked);
    _requestWasFromFriend = true;
    OnAsked({ouid, Bound(this, [this, ouid, question = ++_question](bool isAccepted) {
                 HandleAnswer(ouid, question, isAccepted);
             })});
}

void ChallengeFlow::HandleAnswer(const std::string& ouid, int question, bool isAccepted) {
    const bool isStillOpen = _phase == Phase::Asked && question == _question;
    Services().Matching->MatchChallengeRespond(ouid, isAccepted && isStillOpen ? "accept" : "decline");
    if (!isStillOpen)
        return;
    if (!isAccepted)
        return End("");
    Services().Matching->MatchRequestCancel();
    ShowPlayWinForChallenge(ouid, false);
}

// Whether the player's match request asks that friend. True also while the request is on its way, and when the
// challenge has ended before it.
bool ChallengeFlow::IsAskedByRequest(const std::string& ouid) const {
    if (ouid == _inChallengeFlowWithOuid)
        return _phase != Phase::Asked;
    return ouid == _request.FriendOuid && Services().Matching->CurrentMatchRequestId() == _request.Id;
}

void ChallengeFlow::HandleChallengeEnded(const ChallengeMessage& message, const std::string& reasonKey) {
    const bool isOfThisChallenge = message.ouid == _inChallengeFlowWithOuid;
    const bool wasAsked = IsAskedByRequest(message.ouid);
    if (isOfThisChallenge)
        End(reasonKey);
    // Any other end also concerns a request that has outlived its challenge.
    if (message.type == "decline" ? isOfThisChallenge : wasAsked)
        Services().Matching->MatchRequestCancel();
}

// --- Ending ---

void ChallengeFlow::End(const std::string& reasonKey) {
    const Ending ending{_phase, _inChallengeFlowWithOuid, reasonKey};
    Begin("", Phase::None);
    _requestWasFromFriend = false;
    _challengeTimer.Reset();
    OnEnded(ending);
}

bool ChallengeFlow::HandleFlowCancelled() {
    if (_phase == Phase::None)
        return false;
    Leave("");
    return true;
}

void ChallengeFlow::LeaveChoice() {
    if (IsChoiceOpen())
        HandleFlowCancelled();
}

void ChallengeFlow::Leave(const std::string& reasonKey) {
    const std::string other = _inChallengeFlowWithOuid;
    const char* message = _requestWasFromFriend ? "decline" : "cancel";
    End(reasonKey);
    Services().Matching->MatchChallengeRespond(other, message);
    Services().Matching->MatchRequestCancel(other);
}

void ChallengeFlow::FixedStep() {
    // Once the match is announced, the wait is over.
    if (_challengeTimer.IsRunning() && _challengeTimer.ElapsedMilliseconds() >= TimeoutMilliseconds &&
        IsOutsideOfMatch())
        Leave("social.friendchallenge.canceled.body.label");
}
