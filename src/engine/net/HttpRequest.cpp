#include "engine/net/HttpRequest.h"

#include <algorithm>
#include <utility>

#include "engine/GameTime.h"
#include "engine/net/Arrivals.h"
#include "engine/net/HttpTransport.h"

HttpRequest::HttpRequest(HttpCall call) : _call(std::move(call)), _sentInFrame(GameTime::FramesBegun()) {}

Ptr<HttpRequest> HttpRequest::Send(HttpCall call) {
    Ptr<HttpRequest> request(new HttpRequest(std::move(call)));
    HttpTransport::Current().Send(request);
    return request;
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
    _answer = std::move(answer);
    if (_answer.Status != 0 && !IsSuccess())
        _answer.Error = "HTTP status " + std::to_string(_answer.Status);
    _isDone = true;
}
