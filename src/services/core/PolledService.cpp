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
    Request();
    if (callback)
        _refreshCallbacksByRequestId[_requestId].push_back(std::move(callback));
}

RoutineWait PolledService::News() {
    Answer<> answered;
    Refresh(answered);
    return WaitUntil([answered, self = Ref(this), end = GameTime::RealSinceStart() + LongestWaitForNews] {
        return answered.IsGiven() || !self || (self->IsReady() && GameTime::RealSinceStart() > end);
    });
}

void PolledService::Request() {
    if (_status != StatusType::FetchRequested) {
        _requestId++;
        if (_status != StatusType::FetchInFlight)
            Await();
    }
}

void PolledService::Await() {
    _status = StatusType::FetchRequested;
    _awaitedSince = GameTime::RealSinceStart();
}

void PolledService::NoteChange() {
    if (_status != StatusType::FetchInFlight)
        return;
    _answer.GiveUp();
    Await();
}

PolledService::ResponseStatus PolledService::GetResponseStatus() const {
    const bool isUnderWay = _status == StatusType::FetchRequested || _status == StatusType::FetchInFlight;
    const bool hasPatience = !IsReady() || GameTime::RealSinceStart() - _awaitedSince <= LongestWaitForNews;
    if (ShouldAutoRefresh() || (isUnderWay && !_isRepetition && hasPatience))
        return ResponseStatus::Waiting;
    if (_status == StatusType::None)
        return ResponseStatus::None;
    return _status == StatusType::FetchSuccessful ? ResponseStatus::Succeeded : ResponseStatus::Failed;
}

void PolledService::EachFrame() {
    if (AuthToken().empty())
        return;
    RefreshWhenDue();
    if (_status == StatusType::FetchRequested && !_answer.IsExpecting())
        Send();
}

// What somebody has asked for is asked for again until it comes, after ever longer pauses. Beside that, a service that
// lacks its data asks every few seconds, until the player is told to reconnect.
void PolledService::RefreshWhenDue() {
    constexpr double SecondsBetweenFetches = 3;
    constexpr int MostFailures = 4;
    if (_status == StatusType::FetchRequested || _status == StatusType::FetchInFlight)
        return;
    const double passed = GameTime::RealSinceStart() - _lastResponseTime;
    if (_isWanted && passed >= _secondsToNextTry) {
        _secondsToNextTry = std::min(_secondsToNextTry * 2, LongestPause);
        _isRepetition = true;
        return Request();
    }
    if (!ShouldAutoRefresh() || passed < SecondsBetweenFetches)
        return;
    if (_refreshFailCounter <= MostFailures)
        Request();
    else if (!std::exchange(_failDialogTriggered, true))
        ServicesManager::Instance()->AvailabilityManager.ReportFailedService(
            GetServiceEnum(), AvailabilityManager::RequestedAction::ReconnectDialog);
}

void PolledService::Send() {
    _status = StatusType::FetchInFlight;
    _answer.Keep(SendFetch([this, id = _requestId, ticket = _answer.Expect()](ResultCode code) -> Completed {
        if (!ticket)
            return {};
        bool isOk = code == ResultCode::Ok;
        _lastResponseTime = GameTime::RealSinceStart();
        _status = isOk ? StatusType::FetchSuccessful : StatusType::FetchFailed;
        _hasDocument |= isOk;
        // Once the client has started, it goes on with what it has until the line is back.
        if (!HTTPUtils::IsAnswerLost(code) || StartUp::Get().IsIniting())
            _refreshFailCounter = isOk ? 0 : _refreshFailCounter + 1;
        if (isOk && id == _requestId)
            ForgetWish();
        return [this, id, ticket] {
            if (ticket)
                Complete(id);
        };
    }));
}

void PolledService::ForgetWish() {
    _isWanted = false;
    _secondsToNextTry = FirstPause;
}

void PolledService::Complete(uint32_t requestId) {
    _answer.GiveUp();
    if (requestId != _requestId)
        Await();
    for (auto& callback : TakeCallbacks(requestId))
        callback();
}

void PolledService::Abort() {
    _answer.GiveUp();
    ForgetSession();
    ForgetDocument();
    _status = StatusType::None;
    _lastResponseTime = LongAgo;
    ForgetWish();

    // The next fetch has the number 1.
    if (auto waiting = TakeCallbacks(std::exchange(_requestId, 0)); !waiting.empty())
        _refreshCallbacksByRequestId[1] = std::move(waiting);
}

// Each question during a flight raises the number, so that one fetch may answer several of them.
std::vector<PolledService::Callback> PolledService::TakeCallbacks(uint32_t upToRequestId) {
    std::vector<Callback> taken;
    auto end = _refreshCallbacksByRequestId.upper_bound(upToRequestId);
    for (auto entry = _refreshCallbacksByRequestId.begin(); entry != end;
         entry = _refreshCallbacksByRequestId.erase(entry))
        std::ranges::move(entry->second, std::back_inserter(taken));
    return taken;
}

void PolledService::OnRebootApplication() {
    _refreshFailCounter = 0;
    _failDialogTriggered = false;
    Abort();
}
