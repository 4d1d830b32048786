/*
 * Takes the place of the HTTP transport and answers requests from Handlers. Send records a request
 * and works out its reply at once, but keeps it in _pending. AnswerDue, run once in each frame's
 * SceneChange step, lets Pending::IsOver report progress, time out or finish it. Time is that of
 * GameTime, so replies arrive only while the client steps.
 */
#include "tests/support/engine/FakeHttp.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <memory>
#include <utility>

#include "base/Files.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/net/Url.h"

// Null while no FakeHttp lives, since AnswerDue stays registered for the whole process.
FakeHttp* FakeHttp::_running = nullptr;
// Before the engine's own, so that scenes and assets find the answers of this frame.
[[gnu::init_priority(1000)]] const FrameSystem FakeHttp::_answers(FrameStep::SceneChange, &FakeHttp::AnswerDue);

// Copies the reply's file if it names one, else writes its body. False on failure, without an
// exception from the copy.
static bool Save(const ServerReply& reply, const std::string& file) {
    Files::MakeFolders(std::filesystem::path(file).parent_path());
    if (reply.File.empty())
        return Files::Write(file, reply.Body);
    std::error_code error;
    return std::filesystem::copy_file(reply.File, file, std::filesystem::copy_options::overwrite_existing, error);
}

static HttpAnswer ToAnswer(const ServerReply& reply, const HttpCall& call) {
    if (reply.Status == 0)
        return {.Error = "unknown HTTP error: closed"};
    HttpAnswer answer{reply.Status, reply.Headers, reply.Body};
    answer.Headers.push_back({"content-type", reply.ContentType});
    // Only a success goes to the caller's file. A 404, say, leaves that file alone and keeps its
    // body in the answer.
    if (!call.File.empty() && reply.Status < 300) {
        answer.Body.clear();
        if (!Save(reply, call.File))
            return {.Error = HttpRequest::NotWritten};
    }
    return answer;
}

FakeHttp::FakeHttp() {
    _running = this;
    Replace(this);
}

FakeHttp::~FakeHttp() {
    _running = nullptr;
    Replace(nullptr);
}

void FakeHttp::Answer(std::string method, std::string path, std::vector<ServerReply> replies) {
    // Kept in reverse, so that the next reply is taken off the end: of 500, 0, 200 the calls get
    // 500, 0, 200, 200. Shared, so that copies of the handler go on with the same list. There must
    // be at least one reply.
    auto left = std::make_shared<std::vector<ServerReply>>(replies.rbegin(), replies.rend());
    Handlers.Add(std::move(method), std::move(path), [left](const ServerRequest&) {
        ServerReply reply = left->back();
        if (left->size() > 1)
            left->pop_back();
        return reply;
    });
}

void FakeHttp::Answer(std::string method, std::string path, ServerReply reply) {
    Answer(std::move(method), std::move(path), std::vector{std::move(reply)});
}

std::vector<ServerRequest> FakeHttp::RequestsTo(std::string_view path) const {
    std::vector<ServerRequest> found;
    std::copy_if(Requests.begin(), Requests.end(), std::back_inserter(found),
                 [&](const ServerRequest& request) { return request.Path == path; });
    return found;
}

void FakeHttp::Send(const Ptr<HttpRequest>& request) {
    const HttpCall& call = request->Call();
    const auto url = Url::Parse(call.Url);
    // Fails at once and is not kept in Requests.
    if (!url)
        return Finish(request, {.Error = "unknown HTTP error: this is no address"});
    ServerRequest asked{.Method = call.Method, .Headers = call.Headers, .Body = call.Body};
    asked.SetTarget(url->Target);

    Requests.push_back(asked);
    ServerReply reply = Handlers.Answer(asked);
    // The caller wants the body in memory, so the file is read now and its name cleared; from here
    // on the reply counts as one with a body. The file must exist.
    if (!reply.File.empty() && call.File.empty())
        reply.Body = Files::Read(std::exchange(reply.File, {})).value();
    _pending.push_back({request, std::move(reply), GameTime::RealSinceStart()});
}

void FakeHttp::Abort(const Ptr<HttpRequest>& request) {
    std::erase_if(_pending, [&](const Pending& pending) { return pending.Request == request; });
}

void FakeHttp::AnswerDue() {
    if (_running)
        std::erase_if(_running->_pending, [](const Pending& pending) { return pending.IsOver(); });
}

bool FakeHttp::Pending::IsOver() const {
    const HttpCall& call = Request->Call();
    double seconds = GameTime::RealSinceStart() - SentAt;
    const int64_t length = Reply.File.empty() ? std::ssize(Reply.Body) : Files::Length(Reply.File).value();
    // As over a network, a try of which nothing arrives is given up earlier.
    constexpr double SecondsOfSilence = 60;
    const double longestSilence = call.IsResumed ? SecondsOfSilence : Request->LongestSilence();
    // Less than one byte a second counts as silence: 5 bytes over 100 seconds do, 200 do not.
    const bool isSilent = longestSilence > 0 && static_cast<double>(length) < Reply.Delay;
    const double timeout = isSilent ? std::min(Request->SecondsLeft(), longestSilence) : Request->SecondsLeft();
    // The delay must reach the timeout, too. With a timeout of 4 and a delay of 2, one step of 5
    // seconds still delivers the reply; with a delay of 10 the request fails once 4 seconds have
    // passed.
    if (timeout > 0 && timeout <= std::min(seconds, Reply.Delay)) {
        Finish(Request, {.Error = "Timeout"});
        return true;
    }
    // The body arrives evenly: of 1000 bytes with a delay of 2, 250 are there after 0.5 seconds. A
    // delay of 0 never gets to the division.
    if (seconds < Reply.Delay) {
        ReportProgress(*Request, static_cast<int64_t>(static_cast<double>(length) * seconds / Reply.Delay), length);
        return false;
    }
    ReportProgress(*Request, length, length);
    Finish(Request, ToAnswer(Reply, call));
    return true;
}
