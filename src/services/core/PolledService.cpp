/*
 * Fetches a document on request and repeats the fetch until it succeeds. `Refresh` only queues a
 * callback and marks the fetch as requested; `EachFrame` sends it once there is a token and no
 * earlier answer is expected. The answer sets the status first, and `Complete` runs the callbacks
 * after the document was handled. Callbacks move from `_waiting` to `_waitingForAnswer` when the
 * request leaves, which separates those it serves from later ones.
 */
#include "services/core/PolledService.h"

#include <algorithm>
#include <utility>

#include "engine/Answer.h"
#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/core/neighbours/StartUp.h"

DESCRIBE(PolledService) {}

void PolledService::Refresh(Callback callback) {
    _isWanted = true;
    _isRepetition = false;
    if (!IsUnderWay())
        Await();
    // An empty callback is queued as one that does nothing, because a filled `_waiting` is what
    // makes `Complete` start another fetch.
    _waiting.push_back(callback ? std::move(callback) : [] {});
}

RoutineWait PolledService::News() {
    Answer<> answered;
    Refresh(answered);
    return WaitUntil([answered, self = Ref(this), end = GameTime::RealSinceStart() + LongestWaitForNews] {
        return answered.IsGiven() || !self || (self->IsReady() && GameTime::RealSinceStart() > end);
    });
}

bool PolledService::IsUnderWay() const {
    return _status == StatusType::FetchRequested || _status == StatusType::FetchInFlight;
}

void PolledService::Await() {
    _status = StatusType::FetchRequested;
    _awaitedSince = GameTime::RealSinceStart();
}

void PolledService::NoteChange() {
    if (_status != StatusType::FetchInFlight)
        return;
    // The callbacks stay in `_waitingForAnswer`, and `Send` appends the newer ones behind them.
    _answer.GiveUp();
    Await();
}

PolledService::ResponseStatus PolledService::GetResponseStatus() const {
    const bool hasPatience = !IsReady() || GameTime::RealSinceStart() - _awaitedSince <= LongestWaitForNews;
    if (ShouldAutoRefresh() || (IsUnderWay() && !_isRepetition && hasPatience))
        return ResponseStatus::Waiting;
    if (_status == StatusType::None)
        return ResponseStatus::None;
    // A fetch that is still under way gets here as a repetition or when patience has run out, and
    // counts as failed.
    return _status == StatusType::FetchSuccessful ? ResponseStatus::Succeeded : ResponseStatus::Failed;
}

void PolledService::EachFrame() {
    if (AuthToken().empty())
        return;
    RefreshWhenDue();
    // `Refresh` can request a fetch between an answer and its `Complete`; that one has to wait
    // until `Complete` has given the old ticket up.
    if (_status == StatusType::FetchRequested && !_answer.IsExpecting())
        Send();
}

// What somebody has asked for is asked for again until it comes, after ever longer pauses. Beside that, a service that
// lacks its data asks every few seconds, until the player is told to reconnect.
void PolledService::RefreshWhenDue() {
    constexpr double SecondsBetweenFetches = 3;
    constexpr int MostFailures = 4;
    if (IsUnderWay())
        return;
    const double passed = GameTime::RealSinceStart() - _lastResponseTime;
    if (_isWanted && passed >= _secondsToNextTry) {
        // The pauses after failures are 1, 2, 4, 8, 16, 32 and then 60 seconds, each counted from
        // the last answer.
        _secondsToNextTry = std::min(_secondsToNextTry * 2, LongestPause);
        _isRepetition = true;
        return Await();
    }
    if (!ShouldAutoRefresh() || passed < SecondsBetweenFetches)
        return;
    // With the fifth counted failure and no success between, this polling ends and the dialog is
    // asked for once. Fetches that somebody wants go on above.
    if (_refreshFailCounter <= MostFailures)
        Await();
    else if (!std::exchange(_failDialogTriggered, true))
        ServicesManager::Instance()->AvailabilityManager.ReportFailedService(
            GetServiceEnum(), AvailabilityManager::RequestedAction::ReconnectDialog);
}

void PolledService::Send() {
    _status = StatusType::FetchInFlight;
    std::ranges::move(std::exchange(_waiting, {}), std::back_inserter(_waitingForAnswer));
    _answer.Keep(SendFetch([this, ticket = _answer.Expect()](ResultCode code) -> Completed {
        if (!ticket)
            return {};
        bool isOk = code == ResultCode::Ok;
        _lastResponseTime = GameTime::RealSinceStart();
        _status = isOk ? StatusType::FetchSuccessful : StatusType::FetchFailed;
        _hasDocument |= isOk;
        // Once the client has started, it goes on with what it has until the line is back.
        if (!HTTPUtils::IsAnswerLost(code) || StartUp::Get().IsIniting())
            _refreshFailCounter = isOk ? 0 : _refreshFailCounter + 1;
        // Who has asked since the request left still needs a newer document, so the wish must
        // outlast this success.
        if (isOk && _waiting.empty())
            ForgetWish();
        // Handling the document may itself give the fetch up, so the ticket is checked a second
        // time.
        return [this, ticket] {
            if (ticket)
                Complete();
        };
    }));
}

void PolledService::ForgetWish() {
    _isWanted = false;
    _secondsToNextTry = FirstPause;
}

void PolledService::Complete() {
    _answer.GiveUp();
    if (!_waiting.empty())
        Await();
    // The list is emptied before the calls, so nothing that a callback starts can change the list
    // being walked.
    for (const Callback& callback : std::exchange(_waitingForAnswer, {}))
        callback();
}

void PolledService::Abort() {
    _answer.GiveUp();
    ForgetSession();
    ForgetDocument();
    _status = StatusType::None;
    _lastResponseTime = LongAgo;
    ForgetWish();
}

void PolledService::OnRebootApplication() {
    _refreshFailCounter = 0;
    _failDialogTriggered = false;
    Abort();
}
