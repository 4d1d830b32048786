#include "engine/net/HttpRequest.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/GameTime.h"
#include "engine/net/Arrivals.h"
#include "engine/net/HttpTransport.h"

// Gateways answer so when they have heard nothing from the server behind them.
static bool IsLost(const HttpAnswer& answer) {
    return answer.Status == 0 || (answer.Status >= 502 && answer.Status <= 504);
}

HttpRequest::HttpRequest(HttpCall call) : _call(std::move(call)), _begun(GameTime::RealSinceStart()) {}

Ptr<HttpRequest> HttpRequest::Send(HttpCall call) {
    Ptr<HttpRequest> request(new HttpRequest(std::move(call)));
    request->Try();
    return request;
}

void HttpRequest::Try() {
    constexpr double SilenceOfFirstTry = 10;
    _sentInFrame = GameTime::FramesBegun();
    _secondsLeft = _call.Timeout > 0 ? _call.Timeout - (GameTime::RealSinceStart() - _begun) : 0;
    _longestSilence = _call.IsRepeated && _repetitions == 0 ? SilenceOfFirstTry : 0;
    HttpTransport::Current().Send(Ptr<HttpRequest>(this));
}

void HttpRequest::TryAt(double time) {
    if (_isAborted)
        return;
    if (GameTime::RealSinceStart() >= time)
        return Try();
    Arrivals::Add([self = Ptr<HttpRequest>(this), time] { self->TryAt(time); });
}

bool HttpRequest::TryAgainLater() {
    constexpr double Pauses[] = {1, 2, 4, 8};
    if (!_call.IsRepeated || _isAborted || _repetitions == std::size(Pauses))
        return false;
    const double next = GameTime::RealSinceStart() + Pauses[_repetitions];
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
    if (_isDone || (_isAborted && answer.Status != 0))
        return;
    if (GameTime::FramesBegun() <= _sentInFrame) {
        Arrivals::Add([self = Ptr<HttpRequest>(this), answer = std::move(answer)] { self->TakeUp(answer); });
        return;
    }
    if (IsLost(answer) && TryAgainLater())
        return;
    _answer = std::move(answer);
    if (_answer.Status != 0 && !IsSuccess())
        _answer.Error = "HTTP status " + std::to_string(_answer.Status);
    _isDone = true;
}
