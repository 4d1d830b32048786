/*
 * Sends calls to the backend and turns each outcome into a result code and a record. `Call` sends
 * a request through `Send` and starts `Process`, which waits for it, lets `FailureOf` classify it
 * and hands the text to the completion; that one, made by `Reading`, uses `Read` to fill the
 * record. A 401 within the running session disconnects the services or reports a duplicate login
 * on the way. The component has to be created before the first call, because its routines do the
 * waiting.
 */
#include "services/core/HTTPUtils.h"

#include <array>

#include "base/Log.h"
#include "base/Random.h"
#include "base/Text.h"
#include "services/core/Analytics.h"
#include "services/core/LostAnswers.h"
#include "services/core/ServicesManager.h"

DESCRIBE(HTTPUtils) {}
DESCRIBE(HTTPUtils::BaseResult, resultCode, endpoint);
DESCRIBE(HTTPUtils::EmptyBody) {}

static ClassWide<Ref<HTTPUtils>> instance;
// Set only while `Process` runs a completion, so `IsOfEndedSession` has to be asked within the
// callback and not later.
static ClassWide<bool> isOfEndedSession;

void HTTPUtils::Created() {
    *instance = this;
}

Ptr<HttpRequest> HTTPUtils::Call(std::string method, std::string body, const std::string& endpointUrl,
                                 const std::string& path, const Token& authToken, Completion completion,
                                 const std::string& sets) {
    // Here the callback runs before the caller gets its empty pointer.
    if (!*instance) {
        Log::Error("HTTPUtils instance is null for " + endpointUrl + "/" + path);
        completion({endpointUrl, ResultCode::HTTPInternalError, ""});
        return nullptr;
    }
    HttpCall call{.Url = endpointUrl + "/" + path, .Method = std::move(method), .Body = std::move(body), .Sets = sets};
    call.Headers = {{"content-type", "application/json; charset=UTF-8"},
                    {"clientsessionid", Analytics::ClientSessionId()}};
    if (authToken)
        call.Headers.push_back({"authorization", "Bearer " + *authToken});

    Ptr<HttpRequest> request = Send(std::move(call));
    (*instance)->StartRoutine((*instance)->Process(request, endpointUrl, std::move(completion)));
    return request;
}

Ptr<HttpRequest> HTTPUtils::Send(HttpCall call) {
    // In seconds. Screens wait for most answers, so a call can't be repeated for longer.
    constexpr double LongestWait = 30;
    const auto root = ServicesManager::Instance();
    const bool hasId = root && root->Endpoints() && root->Endpoints()->KnowRepeatedCalls();
    // The id is made once for the call, so that its repetitions can be recognised as the same.
    if (hasId)
        call.Headers.push_back({"callid", Random::Guid()});
    // Otherwise a call that sets "deck 7" could take the place of one for another account on the same device.
    if (!call.Sets.empty() && root && root->AuthData())
        call.Sets += " of " + root->AuthData()->ouid;
    call.Timeout = LongestWait;
    call.IsRepeated = hasId || call.Method == "GET";
    return HttpRequest::Send(std::move(call));
}

Routine HTTPUtils::Process(Ptr<HttpRequest> request, std::string endpointUrl, Completion completion) {
    // Taken before the wait, so that it tells whether the session has ended meanwhile.
    ExpectedAnswer::Ticket connection = ServicesManager::Connection();
    co_await request;
    LostAnswers::Note(*request);
    // The end of a session gives up all calls, but the backend may have heard them.
    if (request->IsAborted() && !connection)
        LostAnswers::NoteLost();
    // The ticket is read before `FailureOf`, and again below, because a 401 can disconnect the
    // services in between.
    const ResultCode failure = FailureOf(*request, endpointUrl, bool(connection));
    *isOfEndedSession = !connection;
    completion({endpointUrl, failure, request->Body()});
    *isOfEndedSession = false;
}

bool HTTPUtils::IsOfEndedSession() {
    return *isOfEndedSession;
}

ResultCode HTTPUtils::FailureOf(const HttpRequest& request, const std::string& endpointUrl, bool isOfThisSession) {
    if (request.IsSuccess())
        return ResultCode::Ok;
    if (request.Status() == 0) {
        Log::Info("Post exception for " + request.Call().Url + ": " + request.Error());
        return ResultCode::HTTPError;
    }
    // A late 401 from an earlier session must not end the present one.
    if (request.Status() == 401 && isOfThisSession)
        HandleUnauthorized(request.Body());
    Log::Info("Failure " + std::to_string(request.Status()) + ": " + endpointUrl);
    return ResultCodeFromStatus(request.Status());
}

void HTTPUtils::HandleUnauthorized(const std::string& body) {
    // Starts as Ok, so that an unreadable body isn't taken for a login elsewhere and leads to the
    // disconnect below.
    BaseResult result;
    try {
        result = Json::Read<BaseResult>(body);
    } catch (const Json::Error&) {
        // The refusal came from a proxy, which writes no result code.
    }
    auto root = ServicesManager::Instance();
    if (!root)
        return;
    if (result.resultCode == ResultCode::LoggedInElsewhere)
        return root->HandleDuplicateLogin();
    // The session is over, and every other call would be refused, too.
    root->DisconnectAllServices();
    root->AvailabilityManager.ReportFailedService(ServiceEnum::Count,
                                                  AvailabilityManager::RequestedAction::ReconnectDialog);
}

// Status 500 counts as well: it isn't in the list of `ResultCodeFromStatus` and becomes
// ClientHttpErrorUnknown, whereas 404 is in the list.
bool HTTPUtils::IsAnswerLost(ResultCode code) {
    return code == ResultCode::HTTPError || code == ResultCode::ClientHttpErrorUnknown ||
           code == ResultCode::ClientHttpErrorExceptionDecodingResponse;
}

ResultCode HTTPUtils::ResultCodeFromStatus(int status) {
    // The members from ClientHttpErrorBadRequest on stand for these, in this order.
    constexpr std::array statuses{400, 401, 402, 403, 404, 405, 406, 407, 408, 409, 410, 411, 412, 413,
                                  414, 415, 416, 417, 418, 421, 422, 423, 424, 426, 428, 429, 431, 451};
    // The position is added to the first member: 404 is at 4, and 421 at 19, right after 418, as
    // 419 and 420 are left out.
    auto found = std::ranges::find(statuses, status);
    if (found == statuses.end())
        return ResultCode::ClientHttpErrorUnknown;
    return static_cast<ResultCode>(static_cast<int>(ResultCode::ClientHttpErrorBadRequest) +
                                   (found - statuses.begin()));
}

ResultCode HTTPUtils::Read(const Answer& answer, const FieldType& type, void* response) {
    if (answer.Failure != ResultCode::Ok)
        return answer.Failure;
    try {
        // An empty body, an array or a proxy's page is turned away here and handled like broken
        // JSON.
        if (!Text::Trim(answer.Text).starts_with('{'))
            throw Json::Error("expected an object");
        Json::ReadValue(type, response, answer.Text);
        return ResultCode::Ok;
    } catch (const Json::Error& error) {
        // The request succeeded, but its answer can't tell what the backend has done.
        LostAnswers::NoteLost();
        Log::Warning("HTTPUtils.InternalCall JsonUtility.FromJson exception for " + answer.Endpoint + ": " +
                     error.what());
        return ResultCode::ClientHttpErrorExceptionDecodingResponse;
    }
}
