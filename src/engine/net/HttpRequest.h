#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "engine/Routine.h"
#include "engine/net/HttpMessage.h"

// One request to a web server. It goes on by itself, also when nobody keeps it, and is never done in the frame that
// sent it:
//
//     auto request = HttpRequest::Send({.Url = url, .Method = "POST", .Headers = headers, .Body = json});
//     co_await request;
//     if (request->IsSuccess()) ...
//
// Where a late answer could be taken for that of a newer request, see ExpectedAnswer.
class HttpRequest final : public AsyncOperation {
public:
    static Ptr<HttpRequest> Send(HttpCall call);

    const HttpCall& Call() const { return _call; }
    bool IsDone() const override { return _isDone; }

    // Done at the next step for input, without an answer. Has no effect on a request that is done.
    void Abort();
    bool IsAborted() const { return _isAborted; }

    // Answered with a status from 200 to 299.
    bool IsSuccess() const { return Status() >= 200 && Status() < 300; }
    // 0 until it is done, and when there was no answer.
    int Status() const { return _answer.Status; }
    const std::string& Body() const { return _answer.Body; }
    std::string Header(std::string_view name) const { return FindHeader(_answer.Headers, name); }
    // Empty after a success. Contains "Timeout" when the time was over, `NotWritten` when there was no room for the
    // file, and when there was no answer for another reason, "unknown HTTP error".
    const std::string& Error() const { return _answer.Error; }
    static constexpr const char* NotWritten = "the file could not be written";

    int64_t BytesReceived() const { return _bytesReceived; }
    // 0 to 1; stays at 0 while the length is unknown.
    float Progress() const;

    // For transports: how long they try it this time, in seconds, as in `HttpCall::Timeout`.
    double SecondsLeft() const { return _secondsLeft; }
    // After so many seconds without a byte they give this try up; 0: not before its time is over. A phone that has
    // changed its network hears nothing more on the old connection, but does so on a new one.
    double LongestSilence() const { return _longestSilence; }

private:
    friend class HttpTransport;

    explicit HttpRequest(HttpCall call) : _call(std::move(call)) {}
    void TakeTurn();
    void EndTurn();
    void Begin();
    void Try();
    void TryAt(double time);
    // False when that was the last try.
    bool TryAgainLater();
    void TakeUp(HttpAnswer answer);
    void End(HttpAnswer answer);

    const HttpCall _call;
    // Whose place it has taken.
    Ptr<HttpRequest> _replaced;
    int64_t _sentInFrame = 0;
    // In real seconds since the start.
    double _begun = 0;
    size_t _repetitions = 0;
    double _secondsLeft = 0;
    double _longestSilence = 0;
    bool _isAborted = false;
    bool _isDone = false;
    HttpAnswer _answer;

    // Written by the network's thread.
    std::atomic<int64_t> _bytesReceived = 0;
    std::atomic<int64_t> _bytesExpected = 0;
};
