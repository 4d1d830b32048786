/*
 * Takes a call from Send to its final answer. A call that sets something first waits for its turn;
 * then it goes to the transport, and a lost answer leads to another try while pauses and time
 * allow. TakeUp decides what becomes of an answer; End stores it and lets the next request in line
 * begin.
 */
#include "engine/net/HttpRequest.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <utility>
#include <vector>

#include "base/ClassWide.h"
#include "engine/GameTime.h"
#include "engine/net/Arrivals.h"
#include "engine/net/HttpTransport.h"

// Gateways answer so when they have heard nothing from the server behind them.
static bool IsLost(const HttpAnswer& answer) {
    return answer.Status == 0 || (answer.Status >= 502 && answer.Status <= 504);
}

// Requests that set the same thing, by its name. The first one is under way, and the others wait for its end.
static ClassWide<std::map<std::string, std::vector<Ptr<HttpRequest>>>> turns;

Ptr<HttpRequest> HttpRequest::Send(HttpCall call) {
    Ptr<HttpRequest> request(new HttpRequest(std::move(call)));
    if (request->_call.Sets.empty())
        request->Begin();
    else
        request->TakeTurn();
    return request;
}

void HttpRequest::TakeTurn() {
    auto& calls = (*turns)[_call.Sets];
    // The front one is already under way and can't be replaced. With A under way and B waiting, C
    // with B's address takes B's place; with A alone, C lines up behind it.
    if (calls.size() > 1 && calls.back()->_call.Url == _call.Url) {
        _replaced = std::exchange(calls.back(), Ptr<HttpRequest>(this));
        return;
    }
    calls.emplace_back(this);
    if (calls.size() == 1)
        Begin();
}

void HttpRequest::EndTurn() {
    const auto entry = turns->find(_call.Sets);
    if (entry == turns->end())
        return;
    const Ptr<HttpRequest> self(this);
    auto& calls = entry->second;
    // A replaced request has left the line, and an aborted one may still be waiting in it. Neither
    // may begin the front one a second time.
    const bool wasUnderWay = calls.front() == self;
    std::erase(calls, self);
    if (calls.empty())
        turns->erase(entry);
    else if (wasUnderWay)
        calls.front()->Begin();
}

void HttpRequest::Begin() {
    _begun = GameTime::RealSinceStart();
    Try();
}

void HttpRequest::Try() {
    constexpr double SilenceOfFirstTry = 10;
    _sentInFrame = GameTime::FramesBegun();
    // Time counts from Begin, so pauses and earlier tries use it up, but waiting for a turn
    // doesn't: of 60 seconds, 48 are left after 12.
    _secondsLeft = _call.Timeout > 0 ? _call.Timeout - (GameTime::RealSinceStart() - _begun) : 0;
    _longestSilence = _call.IsRepeated && _repetitions == 0 ? SilenceOfFirstTry : 0;
    HttpTransport::Current().Send(Ptr<HttpRequest>(this));
}

void HttpRequest::TryAt(double time) {
    if (_isAborted)
        return;
    if (GameTime::RealSinceStart() >= time)
        return Try();
    // Puts itself off from one input step to the next until the time has come. An abort breaks
    // this chain.
    Arrivals::Add([self = Ptr<HttpRequest>(this), time] { self->TryAt(time); });
}

bool HttpRequest::TryAgainLater() {
    constexpr double Pauses[] = {1, 2, 4, 8};
    if (!_call.IsRepeated || _isAborted || _repetitions == std::size(Pauses))
        return false;
    const double next = GameTime::RealSinceStart() + Pauses[_repetitions];
    // With a timeout of 60, a loss at 55 before the pause of 8 would mean a try at 63, so the lost
    // answer becomes the final one.
    if (_call.Timeout > 0 && next >= _begun + _call.Timeout)
        return false;
    _repetitions++;
    TryAt(next);
    return true;
}

void HttpRequest::Abort() {
    if (_isDone || std::exchange(_isAborted, true))
        return;
    Ptr<HttpRequest> self(this);
    HttpTransport::Current().Abort(self);
    // Goes through the queue, so that the request doesn't end inside the caller's Abort().
    Arrivals::Add([self] { self->TakeUp({.Error = "aborted"}); });
}

float HttpRequest::Progress() const {
    if (IsSuccess())
        return 1;
    int64_t expected = _bytesExpected;
    if (expected <= 0)
        return 0;
    return std::min(static_cast<float>(_bytesReceived) / static_cast<float>(expected), 1.0f);
}

void HttpRequest::TakeUp(HttpAnswer answer) {
    // After an abort, a late answer with a status is dropped; one with status 0 ends the request.
    if (_isDone || (_isAborted && answer.Status != 0))
        return;
    // An answer from the frame of sending waits for a later one, so the sender never gets it in
    // the same frame.
    if (GameTime::FramesBegun() <= _sentInFrame) {
        Arrivals::Add([self = Ptr<HttpRequest>(this), answer = std::move(answer)] { self->TakeUp(answer); });
        return;
    }
    if (IsLost(answer) && TryAgainLater())
        return;
    // A 404 keeps its status and body but gets an error text as well.
    if (answer.Status != 0 && (answer.Status < 200 || answer.Status >= 300))
        answer.Error = "HTTP status " + std::to_string(answer.Status);
    End(std::move(answer));
}

void HttpRequest::End(HttpAnswer answer) {
    // Replaced requests end first, with the same answer. Each ends the one it had replaced itself,
    // so a whole chain is answered, oldest first.
    if (const Ptr<HttpRequest> earlier = std::exchange(_replaced, nullptr); earlier && !earlier->_isDone)
        earlier->End(answer);
    _answer = std::move(answer);
    _isDone = true;
    EndTurn();
}
