/*
 * Adds the headers that tell who asks, sends the call and starts a coroutine, which waits for the
 * request and then gives the callback its body, or none after a logged failure.
 */
#include "services/core/social/SocialRequest.h"

#include <utility>

#include "base/Format.h"
#include "engine/CoroutineHandler.h"
#include "services/core/HTTPUtils.h"
#include "services/core/LostAnswers.h"
#include "services/core/auth/OrvoAuthUtilities.h"

static std::optional<std::string> TextOf(const HttpRequest& request) {
    const std::string& address = request.Call().Url;
    if (request.IsSuccess())
        return request.Body();
    // A status of zero means that no HTTP answer came, so the log gets the error text instead of a
    // body.
    if (request.Status() != 0)
        Log::Info(Format("Http Failure {0}: {1}, {2}", request.Status(), address, request.Body()));
    else
        Log::Info(Format("Http exception for {0}: {1}", address, request.Error()));
    return std::nullopt;
}

// Both parameters are taken by value, because the coroutine can outlive the call of `Send`.
static Routine Process(Ptr<HttpRequest> request, SocialRequest::Callback callback) {
    co_await request;
    LostAnswers::Note(*request);
    callback(TextOf(*request));
}

Ptr<HttpRequest> SocialRequest::Send(HttpCall call, Callback callback) {
    const HttpHeader asker[] = {{"x-session-token", OrvoAuthUtilities::GetSessionToken()},
                                {"x-platform", OrvoAuthUtilities::GetLoginPlatform()},
                                {"x-src-fp", OrvoAuthUtilities::GetSourceFingerprint()}};
    call.Headers.insert(call.Headers.begin(), std::begin(asker), std::end(asker));
    Ptr<HttpRequest> request = HTTPUtils::Send(std::move(call));
    CoroutineHandler::Start(Process(request, std::move(callback)));
    return request;
}
