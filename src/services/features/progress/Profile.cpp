/*
 * Holds the player's profile and sends the actions that change it or the account. Handlers that
 * patch the fetched document call NoteChange first, so the game shows a change before the next
 * fetch does. Most actions own a ServiceAction, so different ones may overlap while a repeated one
 * can be refused. Opting in and out are tied together: an opt-in waits for a running erasure and
 * is then sent or dropped according to its answer.
 */
#include "services/features/progress/Profile.h"

#include <algorithm>

#include "base/TextLimit.h"
#include "services/core/AccountWide.h"
#include "services/core/Analytics.h"
#include "services/core/ServicePlace.h"
#include "services/core/neighbours/StartUp.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/collection/Inventory.h"

static const ServicePlaceOf<Profile> profilePlace(ServiceEnum::Profile, &ServicesManager::Profile);

using BaseResult = HTTPUtils::BaseResult;

namespace {

struct SetOnboardingProgressRequest {
    DESCRIBED(SetOnboardingProgressRequest)

    int64_t progressType = 0;
};

struct GetProfileForOuidRequest {
    DESCRIBED(GetProfileForOuidRequest)

    std::string ouid;
};

DESCRIBE(SetOnboardingProgressRequest, progressType);
DESCRIBE(GetProfileForOuidRequest, ouid);

}  // namespace

DESCRIBE(FetchProfileResponse, profile);
DESCRIBE(Profile::MatchStartLogData, ouid, username, matchId, allowSpectators, disallowSpectators, doNotDisturb);
DESCRIBE(Profile) {}

// --- The profile ---

bool Profile::ShouldAutoRefresh() const {
    // False once the service is ready or start-up is over. From then on a new profile has to be
    // asked for, as DoSeasonRollover does.
    return StartUp::Get().IsIniting() && !IsReady();
}

void Profile::OnDocument() {
    // The rollovers may be absent. A new document brings new records, so this runs for each fetch.
    if (auto& rollovers = _document.profile.seasonRollovers)
        std::ranges::for_each(*rollovers, &SeasonRollOverStruct::SetTimeCreated);
}

void Profile::Abort() {
    PolledService::Abort();
    // A new ServiceAction member has to be added to this list, or its request outlives the abort.
    for (ServiceAction* action :
         {&_setSeenRequest, &_doSeasonRolloverRequest, &_getProfileForOuidRequest, &_setOnboardingProgressRequest,
          &_doE3ResetRequest, &_requestOptOutRequest, &_requestOptInRequest})
        action->Abort();
}

// --- First steps ---

bool Profile::HasOnboardingProgress(OnboardingProgressType progressType) const {
    // The steps share one number, a bit for each, so they can be done in any order.
    return (_document.profile.onboardingProgressFlags & BitOf(progressType)) != 0;
}

bool Profile::ShouldSkipAvatarOnboarding() {
    auto services = ServicesManager::Instance();
    // Without the manager or the analytics service the answer is no, and the player chooses an
    // avatar as usual.
    return services && services->Analytics && services->Analytics->GetABTestingGroup("SkipAvatarOnboarding") == "Yes";
}

// Tells the backend again that a step is done, which it may hear twice: otherwise the player would lack what the step
// opens. After a restart it is still due, unless somebody else has signed on.
Routine Profile::TellAgain(OnboardingProgressType progressType, int account) {
    constexpr float Pause = 3;
    // Keeps the repeats at least three seconds apart. SetOnboardingProgress starts this routine
    // again whenever the answer is lost, so the two take turns until the backend answers.
    co_await WaitRealSeconds(Pause);
    co_await WaitUntil([this] { return IsReady(); });
    // The profile fetched meanwhile may show that the backend did hear the first call; then
    // nothing is sent. The callback is empty because the caller was already told of the lost
    // answer.
    if (account == AccountNotes::Generation() && !HasOnboardingProgress(progressType))
        SetOnboardingProgress(progressType, [](auto&&) {});
}

void Profile::SetOnboardingProgress(OnboardingProgressType progressType, Answered callback) {
    // The account generation is captured at sending. Read only when the answer comes, it could
    // already be that of the next player, and TellAgain would not notice.
    _setOnboardingProgressRequest.Post(*this, "setOnboardingProgress",
                                       SetOnboardingProgressRequest{static_cast<int64_t>(progressType)},
                                       [=, this, account = AccountNotes::Generation()](const BaseResult& answer) {
                                           NoteChange();
                                           // Three cases: success sets the bit here unless no
                                           // profile is ready, a lost answer is repeated, and a
                                           // refusal by the backend is left at that.
                                           if (answer.resultCode == ResultCode::Ok && IsReady())
                                               _document.profile.onboardingProgressFlags |= BitOf(progressType);
                                           else if (HTTPUtils::IsAnswerLost(answer.resultCode))
                                               StartRoutine(TellAgain(progressType, account));
                                           callback(answer);
                                       });
}

// --- Ranks and seasons ---

void Profile::SetSeen(Answered callback) {
    if (_setSeenRequest.IsInFlight())
        return callback({});
    _setSeenRequest.Get(*this, "setSeen", [=, this](const BaseResult& answer) {
        NoteChange();
        // Also after a failure: the player has seen them.
        for (ProfileRating& rating : _document.profile.ratings) {
            // With rank 7 and rankSeen 6, both are 7 afterwards, and nothing is left to show as
            // new.
            rating.rankSeen = rating.rank;
            rating.rankStarsSeen = rating.rankStars;
        }
        callback(answer);
    });
}

void Profile::DoSeasonRollover(Answered callback) {
    if (_doSeasonRolloverRequest.IsInFlight())
        return callback({});
    _doSeasonRolloverRequest.Get(*this, "doSeasonRollover", [=, this](const BaseResult& answer) {
        NoteChange();
        // Also after a failure, until the profile is fetched.
        if (auto& rollovers = _document.profile.seasonRollovers) {
            for (SeasonRollOverStruct& rollover : *rollovers)
                rollover.status = RolloverStatus::None;
        }
        // Nested, not side by side, so that the callback comes last: first the profile, then the
        // rewards. The lambdas copy the answer, because the reference need not last until then.
        Refresh([=] { ServicesManager::Instance()->RefreshService(ServiceEnum::Rewards, [=] { callback(answer); }); });
    });
}

// --- Others, and the account ---

void Profile::GetProfile(const std::string& ouid, OtherProfile callback) {
    if (_getProfileForOuidRequest.IsInFlight())
        return callback(std::nullopt);
    // The handler takes the answer by value because it changes the nickname.
    _getProfileForOuidRequest.Post(*this, "getProfileForOuid", GetProfileForOuidRequest{ouid},
                                   [callback](ProfileForOuidResponse answer) {
                                       // Comes before the check of the result, so callers only get
                                       // the nickname as TextLimit::Name returns it.
                                       answer.profile.nickname = TextLimit::Name(answer.profile.nickname);
                                       if (answer.resultCode == ResultCode::Ok)
                                           return callback(answer);
                                       Log::Info("Fetching profile failed with error: " + ToString(answer.resultCode));
                                       callback(std::nullopt);
                                   });
}

void Profile::LogMatchStart(const MatchStartLogData& logData) {
    // Has no ServiceAction, so a call is not refused while an earlier one is under way. A failure
    // is only logged, as no caller waits for it.
    Post("logMatchStart", logData, [](const BaseResult& answer) {
        if (answer.resultCode != ResultCode::Ok)
            Log::Warning("LogMatchStart failed.");
    });
}

// Notes and changes that only this device has would come back to an account that has just been emptied.
static void ForgetWhatDeviceKeeps() {
    AccountNotes::Erase();
    // The inventory service may be absent; the notes are erased in either case.
    if (const Ref<Inventory>& inventory = ServicesManager::Instance()->Inventory)
        inventory->ForgetChanges();
}

void Profile::DoE3Reset(Answered callback) {
    if (_doE3ResetRequest.IsInFlight())
        return callback({});
    _doE3ResetRequest.Post(*this, "doE3Reset", HTTPUtils::EmptyBody(), [=](const BaseResult& answer) {
        if (answer.resultCode == ResultCode::Ok) {
            // Has to come before the restart, or the application would begin with the notes of the
            // emptied account. When the backend refuses, the device keeps them.
            ForgetWhatDeviceKeeps();
            ServicesManager::RebootApplication();
        }
        callback(answer);
    });
}

void Profile::RequestOptOut(OptionalAnswer callback) {
    PostOption(_requestOptOutRequest, "requestOptOut", [callback, this](const std::optional<BaseResult>& answer) {
        if (answer && answer->resultCode == ResultCode::Ok)
            ForgetWhatDeviceKeeps();
        callback(answer);
        // No answer means that this call was not sent because an erasure is already under way. The
        // waiting opt-in then stays for the answer to that one. Otherwise it is taken out before
        // it runs, so it is handled once and the place is free again.
        OptionalAnswer optIn = answer ? std::exchange(_nextOptIn, nullptr) : nullptr;
        if (!optIn)
            return;
        // Say an opt-in waits. If the erasure succeeds or its answer is lost, the opt-in gets none
        // and is not sent. If the backend refuses the erasure, the opt-in goes out with its own
        // callback.
        if (answer->resultCode == ResultCode::Ok || HTTPUtils::IsAnswerLost(answer->resultCode))
            optIn(std::nullopt);
        else
            RequestOptIn(std::move(optIn));
    });
}

void Profile::RequestOptIn(OptionalAnswer callback) {
    if (!_requestOptOutRequest.IsInFlight())
        return PostOption(_requestOptInRequest, "requestOptIn", std::move(callback));
    // Only one opt-in can wait. A second one gets none at once and the first keeps its place.
    if (_nextOptIn)
        return callback(std::nullopt);
    _nextOptIn = std::move(callback);
}

// Separates two outcomes: none means that nothing was sent, while a result means that the request
// ended, and its code may still be a failure.
void Profile::PostOption(ServiceAction& action, const std::string& path, OptionalAnswer callback) {
    if (action.IsInFlight())
        return callback(std::nullopt);
    action.Post(*this, path, HTTPUtils::EmptyBody(), [callback](const BaseResult& answer) { callback(answer); });
}
