/*
 * Takes a player from the wish for a match to the place where it runs. MatchRequestAdd claims old
 * rewards, saves the deck, reserves an id and posts the request; EachFrame then asks again at
 * intervals until HandleMatchReady stores the place. A set `_currMatchRequestId` with an empty
 * `_matchReady` means waiting, and nearly every step reads or clears these two. Spectating
 * reserves an id in the same way but keeps it in `_seatId`, and rejoining fills both fields from a
 * single answer.
 */
#include "services/features/matches/Matching.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/JsonValue.h"
#include "base/Lists.h"
#include "engine/GameTime.h"
#include "engine/net/Url.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Rewards.h"

static const ServicePlaceOf<Matching> matchingPlace(ServiceEnum::Matching, &ServicesManager::Matching);

struct Matching::RefreshResult : HTTPUtils::BaseResult {
    DESCRIBED(RefreshResult, HTTPUtils::BaseResult)

    int32_t estimatedWaitSeconds = 0;
    // Null or without an ip as long as there is no place to go to; HandleRefresh then just waits
    // for its next turn.
    Ptr<MatchReady> gameReadyPlayerClient;
};

namespace {

struct ClientMatchReserveRequestResult : HTTPUtils::BaseResult {
    DESCRIBED(ClientMatchReserveRequestResult, HTTPUtils::BaseResult)

    std::string requestId;
    IMatchErrorType errorType = IMatchErrorType::None;
};

struct RefreshRequest {
    DESCRIBED(RefreshRequest)

    std::string requestId;
    std::string poolName;
};

struct ClientMatchCancelRequest {
    DESCRIBED(ClientMatchCancelRequest)

    std::string requestId;
    std::string friendOuid;
};

struct ClientChallengeRequest {
    DESCRIBED(ClientChallengeRequest)

    std::string friendOuid;
    std::string type;
    std::string challengeId;
};

struct ClientSpectateRequest {
    DESCRIBED(ClientSpectateRequest)

    std::string requestId;
    // Either this one is filled or the two below are; the choice of call in MatchRequestSpectate
    // depends on the latter.
    std::string friendOuid;
    std::string friendOuidA;
    std::string friendOuidB;
};

struct ClientOpponentOuidRequest {
    DESCRIBED(ClientOpponentOuidRequest)

    std::string friendOuid;
};

struct ClientOpponentOuidRequestResult : HTTPUtils::BaseResult {
    DESCRIBED(ClientOpponentOuidRequestResult, HTTPUtils::BaseResult)

    std::string opponentOuid;
};

DESCRIBE(ClientMatchReserveRequestResult, requestId, errorType);
DESCRIBE(RefreshRequest, requestId, poolName);
DESCRIBE(ClientMatchCancelRequest, requestId, friendOuid);
DESCRIBE(ClientChallengeRequest, friendOuid, type, challengeId);
DESCRIBE(ClientSpectateRequest, requestId, friendOuid, friendOuidA, friendOuidB);
DESCRIBE(ClientOpponentOuidRequest, friendOuid);
DESCRIBE(ClientOpponentOuidRequestResult, opponentOuid);

}  // namespace

DESCRIBE(Matching) {}
DESCRIBE(Matching::RefreshResult, estimatedWaitSeconds, gameReadyPlayerClient);

// --- The session ---

void Matching::Init() {
    // HandleRefresh raises the same notification itself, so a match found by asking takes the same
    // way as one that is pushed.
    PubSub::AddPushHandler("matchready", this, &Matching::HandleMatchReady);
    PubSub::AddPushHandler("challenge", this, &Matching::NoteChallenge);
}

void Matching::OnRebootApplication() {
    ForgetSession();
    // These actions are silent when aborted, and the callbacks below are dropped uncalled, so
    // nobody who waited for a match or a seat hears of the restart. A rejoin callback is not
    // cleared here, which lets EachFrame ask for it again.
    for (ServiceAction* action : {&_addRequest, &_spectateRequest, &_refreshRequest, &_cancelRequest, &_rejoinRequest})
        action->Abort();
    _addRequestCompletionCallback = nullptr;
    _spectateRequestCompletionCallback = nullptr;
    ForgetRequest();
    ForgetSeat();
    _currMatchRefreshPeriodSeconds = 0;
}

// The id stays empty until "reserve" is answered, so the running request has to count as well.
bool Matching::IsLocalPlayerMatching() const {
    return !_matchReady && (_addRequest.IsInFlight() || !_currMatchRequestId.empty());
}

bool Matching::IsExpected(const MatchReady& match) const {
    // Without a request, an announcement without an id would seem to belong to it.
    return !match.requestId.empty() && (match.requestId == _currMatchRequestId || match.requestId == _seatId);
}

// Without a ready match this does nothing, so a session that ends late can't drop a request that
// is still waiting.
void Matching::ForgetMatch() {
    if (_matchReady)
        ForgetRequest();
}

void Matching::ForgetRequest() {
    // A late answer to the old request would count for the next one.
    _refreshRequest.Abort();
    _refreshRetries = 0;
    _currMatchRequestId.clear();
    _matchReady = nullptr;
}

void Matching::ReportFailure() {
    ServicesManager::Instance()->AvailabilityManager.ReportFailedService(ServiceEnum::Matching);
}

// --- Requesting a match ---

void Matching::MatchRequestAdd(const ClientMatchRequest& request, MatchRequested callback) {
    // The new caller is refused at once, and the one who already waits keeps its callback.
    if (_addRequest.IsInFlight())
        return callback(HTTPUtils::Failed<ClientMatchRequestResult>());
    // HandleRefresh takes a running cancel as a sign that the player gave up, so an old one must
    // not reach into the new request.
    _cancelRequest.Abort();
    // Otherwise the last match would seem to be the one that is asked for now.
    ForgetRequest();
    _estimatedWaitSeconds = 0;

    // Stored before the steps below, because a failed save answers through it.
    _addRequestCompletionCallback = std::move(callback);
    // Claiming and saving are not calls of `_addRequest`, so a ticket stands for them. If it no
    // longer holds when the deck is saved, the chain ends here and nothing is reserved.
    auto saved = [this, request, ticket = _addRequest.Begin()](bool isSaved) {
        if (ticket)
            HandleSaved(isSaved, request);
    };
    // Older rewards are claimed first, so that nobody takes them for those of the coming match.
    ServicesManager::Instance()->Rewards->AcceptAllNoneContainerRewards([request, saved] {
        // Without an inventory there is no deck to save, and the request goes on.
        if (const auto& inventory = ServicesManager::Instance()->Inventory)
            inventory->SavePlayedDeck(request.deckId, request.eventId, saved);
        else
            saved(true);
    });
}

void Matching::HandleSaved(bool isSaved, const ClientMatchRequest& request) {
    if (isSaved)
        return Reserve(request);
    // Ended before the caller is answered, so that a callback that asks again at once isn't
    // refused by the check in MatchRequestAdd.
    _addRequest.Abort();
    AnswerAdd(HTTPUtils::Failed<ClientMatchRequestResult>());
}

void Matching::Reserve(ClientMatchRequest request) {
    // The lambda is mutable because the reserved id is written into its own copy of the request.
    _addRequest.Get(*this, "reserve", [this, request](const ClientMatchReserveRequestResult& reserved) mutable {
        if (reserved.resultCode != ResultCode::Ok) {
            AnswerAdd(HTTPUtils::Failed<ClientMatchRequestResult>(reserved.resultCode));
            return ReportFailure();
        }
        // Set before "add" is posted: a matchready that overtakes the answer to "add" is then
        // recognised, and MatchRequestCancel has an id to name.
        _currMatchRequestId = request.requestId = reserved.requestId;
        _addRequest.Post(*this, "add", request,
                         [this](const ClientMatchRequestResult& answer) { HandleAdded(answer); });
    });
}

void Matching::HandleAdded(const ClientMatchRequestResult& answer) {
    if (answer.resultCode == ResultCode::Ok) {
        constexpr int32_t ShortestPeriod = 3;
        if (answer.refreshPeriodSeconds < ShortestPeriod)
            Log::Warning(Format("Received a surprisingly small refresh period for match: {0}. Setting to 3",
                                answer.refreshPeriodSeconds));
        // Keeps a period of 0 or 1 from causing a call in nearly every frame: 1 becomes 3, while
        // 10 stays 10. With 10, a request added at 100 is first refreshed at 110.
        _currMatchRefreshPeriodSeconds = std::max(answer.refreshPeriodSeconds, ShortestPeriod);
        _currMatchPool = answer.poolName;
        _estimatedWaitSeconds = answer.estimatedWaitSeconds;
        _nextRefreshTime = GameTime::RealSinceStart() + _currMatchRefreshPeriodSeconds;
    } else {
        // With the id gone, EachFrame has nothing to refresh and the player no longer counts as
        // matching.
        _currMatchRequestId.clear();
    }
    AnswerAdd(answer);
}

void Matching::AnswerAdd(const ClientMatchRequestResult& answer) {
    // The member is emptied before the call, so the callback can start a new request without
    // losing that one's callback, and no caller is answered twice.
    if (auto callback = std::exchange(_addRequestCompletionCallback, nullptr))
        callback(answer);
}

// An id that is already reserved stays, since MatchRequestCancel needs it right after this to tell
// the backend.
void Matching::CancelInFlightAdd() {
    _addRequest.Abort();
    auto answer = HTTPUtils::Failed<ClientMatchRequestResult>();
    answer.IsCancelled = true;
    AnswerAdd(answer);
}

void Matching::MatchRequestCancel(const std::string& friendOuid) {
    if (_matchReady)
        return;
    CancelInFlightAdd();
    // Nothing has been reserved, so the backend knows of no request to cancel.
    if (_currMatchRequestId.empty())
        return;
    _cancelRequest.Abort();
    // The id is kept until the answer is there, because a match may still be announced. The lambda
    // holds its own copy, as the member may belong to a newer request by then.
    _cancelRequest.Post(
        *this, "cancel", ClientMatchCancelRequest{_currMatchRequestId, friendOuid},
        [this, id = _currMatchRequestId](const HTTPUtils::BaseResult& answer) { HandleCancelled(answer, id); });
}

// Being too late leaves the id in place, as HandleMatchReady would otherwise refuse the
// announcement. Success and other failures both drop it, which ends the refreshing.
void Matching::HandleCancelled(const HTTPUtils::BaseResult& answer, const std::string& requestId) {
    // The match has begun meanwhile, and its announcement is on the way.
    if (answer.resultCode == ResultCode::MatchFailedCancel)
        return Log::Info("too late for a matchrequest cancel");
    bool isOk = answer.resultCode == ResultCode::Ok;
    if (!isOk)
        ReportFailure();
    Log::Info(isOk ? "successful matchrequest cancel" : "failed matchrequest cancel");
    if (_currMatchRequestId == requestId)
        _currMatchRequestId.clear();
}

void Matching::MatchChallengeRespond(const std::string& friendOuid, const std::string& type) {
    constexpr std::string_view Always[] = {"accept", "decline", "busy", "locked"};
    // A "cancel" goes out only while there is no current request; with one, it is
    // MatchRequestCancel that takes the friend's id along.
    bool isSent =
        std::ranges::find(Always, type) != std::end(Always) || (type == "cancel" && _currMatchRequestId.empty());
    if (!isSent)
        return;
    // A request of the player's own that is still on its way ends, and its caller is not answered.
    if (type == "accept")
        _addRequest.Abort();
    // `connection` is captured when the answer is sent, so a failure is reported only if there was
    // one at that time.
    auto answered = [type, connection = ServicesManager::Connection()](const HTTPUtils::BaseResult& answer) {
        bool isOk = answer.resultCode == ResultCode::Ok;
        if (!isOk && connection)
            ReportFailure();
        Log::Info((isOk ? "successful challenge " : "failed challenge ") + type);
    };
    // The first argument differs for each friend, but not for each type of answer.
    PostInTurn("answer to " + friendOuid, "respondchallenge",
               ClientChallengeRequest{friendOuid, type, Lists::ValueAt(_challengeIds, friendOuid)}, answered);
}

// Without its id, an answer that is repeated could end the same friend's next challenge.
void Matching::NoteChallenge(const std::string&, const std::string& data) {
    const JsonValue message = JsonValue::Parse(data);
    // A newer challenge of the same friend replaces the older id, so answers name the latest one.
    _challengeIds[message["ouid"].AsText()] = message["challengeId"].AsText();
}

// --- Waiting for it ---

void Matching::EachFrame() {
    if (_refreshRequest.IsInFlight())
        return;
    // Returns at once unless AttemptRejoin has left a callback. It may forget the current request,
    // so it has to run before `isWaiting` is worked out.
    SendRejoinQuery();
    // The id exists before "add" is answered, but the pool and the time of the first refresh come
    // with that answer.
    bool isWaiting = !_currMatchRequestId.empty() && !_addRequest.IsInFlight() && !_matchReady;
    if (isWaiting && GameTime::RealSinceStart() >= _nextRefreshTime)
        SendRefresh();
}

// "0123456789ab" becomes "01234567...", and an empty id gives just "...".
std::string Matching::ShownId() const {
    constexpr size_t FirstGroup = 8;
    return _currMatchRequestId.substr(0, FirstGroup) + "...";
}

void Matching::SendRefresh() {
    Log::Info(Format("Refreshing match request: {0}", ShownId()));
    _refreshRequest.Post(*this, "refresh", RefreshRequest{_currMatchRequestId, _currMatchPool},
                         [this](const RefreshResult& answer) { HandleRefresh(answer); });
}

void Matching::HandleRefresh(const RefreshResult& answer) {
    // Only refusals count, since a lost answer skips the increment. The first and second in a row
    // are tried again, and the third gives the request up.
    constexpr int32_t MostRetries = 3;
    constexpr double SecondsBetweenRetries = 2;
    // Counted from the answer, not from the sending, so a slow call doesn't bring the next one
    // closer. A retry overrides it below.
    _nextRefreshTime = GameTime::RealSinceStart() + _currMatchRefreshPeriodSeconds;
    if (answer.resultCode == ResultCode::Ok) {
        _refreshRetries = 0;
        _estimatedWaitSeconds = answer.estimatedWaitSeconds;
        const Ptr<MatchReady>& ready = answer.gameReadyPlayerClient;
        // Not stored directly: HandleMatchReady still compares the id with the current request.
        if (ready && !ready->ip.empty())
            PubSub::CreatePushNotification("matchready", Json::Write(*ready));
    } else if (HTTPUtils::IsAnswerLost(answer.resultCode) || ++_refreshRetries < MostRetries) {
        // While this client hears nothing, its request still waits at the backend.
        Log::Info(Format("Refresh failed for match. Retry attempt {0} for {1}", _refreshRetries, ShownId()));
        // Replaces the full period: with a period of 10, a refusal at 100 leads to a call at 102
        // instead of 110.
        _nextRefreshTime = GameTime::RealSinceStart() + SecondsBetweenRetries;
    } else {
        Log::Info(Format("Refresh failed for match with retries. Canceling {0}", ShownId()));
        // What the player has cancelled is refused, too.
        const bool isCancelled = _currMatchRequestId.empty() || _cancelRequest.IsInFlight();
        // `isCancelled` is read before this line, which would otherwise make it true each time. An
        // error is shown only to players who still expected a match.
        _currMatchRequestId.clear();
        if (!isCancelled)
            ShowError(ResultCode::MatchRefreshFailed, EndPoint());
    }
}

void Matching::HandleMatchReady(const std::string&, const std::string& data) {
    auto ready = Make<MatchReady>();
    try {
        Json::ReadInto(*ready, data);
    } catch (const Json::Error&) {
        // The text is not logged, because it may hold a key of a match.
        return Log::Warning("A matchready that cannot be read is ignored.");
    }
    // Turns away announcements for requests that were cancelled or replaced. The first test is
    // needed because two empty ids would be equal.
    if (_currMatchRequestId.empty() || ready->requestId != _currMatchRequestId)
        return Log::Warning("Received matchready for a requestid we no longer or never had.");
    // From here on EachFrame stops refreshing and IsLocalPlayerMatching is false, while the id
    // stays for IsExpected. A repeated announcement with the same id simply replaces the first.
    _matchReady = ready;
    Log::Info("Valid matchready received: " + ShownId());
}

// --- Spectating ---

void Matching::MatchRequestSpectate(const std::string& friendOuid, SpectateRequested callback) {
    MatchRequestSpectate(friendOuid, "", "", std::move(callback));
}

void Matching::MatchRequestSpectate(const std::string& friendOuidA, const std::string& friendOuidB,
                                    SpectateRequested callback) {
    MatchRequestSpectate("", friendOuidA, friendOuidB, std::move(callback));
}

void Matching::MatchRequestSpectate(const std::string& friendOuid, const std::string& friendOuidA,
                                    const std::string& friendOuidB, SpectateRequested callback) {
    if (_spectateRequest.IsInFlight())
        return callback(HTTPUtils::Failed<ClientSpectateRequestResult>());
    _cancelRequest.Abort();
    // Whoever watches gives up a request or a ready match of their own.
    ForgetRequest();
    _estimatedWaitSeconds = 0;
    _spectateRequestCompletionCallback = std::move(callback);
    ClientSpectateRequest request{.friendOuid = friendOuid, .friendOuidA = friendOuidA, .friendOuidB = friendOuidB};
    _spectateRequest.Get(*this, "reserve", [this, request](const ClientMatchReserveRequestResult& reserved) mutable {
        if (reserved.resultCode != ResultCode::Ok)
            return AnswerSpectate(HTTPUtils::Failed<ClientSpectateRequestResult>(reserved.resultCode));
        // Known before the call goes out, so IsExpected can accept the match. It is not put into
        // `_currMatchRequestId`, as EachFrame would then refresh it like a request to play.
        _seatId = request.requestId = reserved.requestId;
        // With only one of the two ids, the plain "spectate" is sent.
        bool isDual = !request.friendOuidA.empty() && !request.friendOuidB.empty();
        _spectateRequest.Post(*this, isDual ? "dualspectate" : "spectate", request,
                              [this](const ClientSpectateRequestResult& answer) { HandleSpectate(answer); });
    });
}

void Matching::HandleSpectate(const ClientSpectateRequestResult& answer) {
    if (answer.resultCode != ResultCode::Ok)
        ReportFailure();
    // The callback may ask IsExpected about the match, so the seat must outlast it.
    AnswerSpectate(answer);
    ForgetSeat();
}

void Matching::AnswerSpectate(const ClientSpectateRequestResult& answer) {
    if (auto callback = std::exchange(_spectateRequestCompletionCallback, nullptr))
        callback(answer);
}

void Matching::CancelInFlightSpectate() {
    _spectateRequest.Abort();
    // Unlike in HandleSpectate, the seat goes first: nobody may enter with it after a cancel.
    ForgetSeat();
    AnswerSpectate(HTTPUtils::Failed<ClientSpectateRequestResult>());
}

void Matching::MatchRequestOpponentOuid(const std::string& friendOuid,
                                        std::function<void(const std::optional<std::string>& ouid)> callback) {
    // This is not tied to a ServiceAction, so several questions can run side by side and none of
    // the cancelling methods stops them.
    Post("requestOpponent", ClientOpponentOuidRequest{friendOuid},
         [callback = std::move(callback)](const ClientOpponentOuidRequestResult& answer) {
             if (answer.resultCode == ResultCode::Ok)
                 return callback(answer.opponentOuid);
             Log::Info("Failed to request opponent ouid");
             callback(std::nullopt);
         });
}

// --- Rejoining ---

void Matching::AttemptRejoin(RejoinAnswered callback) {
    // Nothing is sent here. The stored callback is the mark by which SendRejoinQuery, called from
    // EachFrame, sees that there is something to ask.
    _rejoinRequest.Abort();
    // An earlier caller who still waits gets a default answer without a match, after the new
    // callback is in place.
    if (auto before = std::exchange(_rejoinCompletionCallback, std::move(callback)))
        before({});
}

void Matching::SendRejoinQuery() {
    if (!_rejoinCompletionCallback || !ServicesManager::Instance()->IsReady() || _rejoinRequest.IsInFlight())
        return;
    // The answer decides which match counts, so an older request must not be refreshed or
    // announced meanwhile.
    ForgetRequest();
    _rejoinRequest.Get(*this, "rejoin", [this](const ClientMatchRejoinResult& answer) {
        // Taking the callback out also ends the asking; left in, it would make EachFrame send the
        // query again. A failed query is therefore not repeated on its own.
        auto callback = std::exchange(_rejoinCompletionCallback, nullptr);
        if (answer.resultCode != ResultCode::Ok) {
            Log::Info(Format("Failed Match Rejoin Query: {0}", answer.resultCode));
            return callback(HTTPUtils::Failed<ClientMatchRejoinResult>(answer.resultCode));
        }
        if (answer.gameReadyPlayerClient) {
            _matchReady = answer.gameReadyPlayerClient;
            // The id is adopted so that IsExpected lets the session in. As `_matchReady` is set as
            // well, no refresh follows.
            _currMatchRequestId = _matchReady->requestId;
        }
        callback(answer);
    });
}

void Matching::DenyRejoin() {
    // Copied first, because ForgetMatch lets go of the record that holds it.
    const std::string denied = _matchReady ? _matchReady->matchId : "";
    // Done even when the services aren't ready: the client drops the match, though the backend
    // isn't told.
    ForgetMatch();
    if (denied.empty() || !ServicesManager::Instance()->IsReady())
        return;
    // The call names the match, because it may be repeated when the next one has begun.
    Get("rejoindeny?matchId=" + Url::Escape(denied), [](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode != ResultCode::Ok)
            Log::Info(Format("Failed Match Deny Rejoin Query: {0}", answer.resultCode));
    });
}
