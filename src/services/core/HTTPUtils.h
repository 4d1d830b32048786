#pragma once

#include <functional>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>

#include "base/Json.h"
#include "engine/Component.h"
#include "engine/net/HttpRequest.h"
#include "services/core/ResultCode.h"

// Every call of the backend's web API: JSON out, a record back. Nothing throws and every call ends: what went wrong is
// the record's `resultCode`. The type of the answer is that of the callback's argument:
//
//     _request = HTTPUtils::Post(AuthBase::RefreshSessionRequest(), endpoint, "orvoRefreshSession", token,
//                                [this, ticket = _answer.Expect()](const HTTPUtils::BaseResult& answer) { ... });
//
class HTTPUtils : public Component {
    DESCRIBED(HTTPUtils, Component)

public:
    // Base of all answers.
    struct BaseResult {
        DESCRIBED(BaseResult)

        ResultCode resultCode = ResultCode::Ok;
        // The endpoint that was called, for error dialogs.
        std::string endpoint;
    };
    // An answer that the client gives by itself, without a call.
    template <class Answer = BaseResult>
    static Answer Failed(ResultCode code = ResultCode::InternalError) {
        Answer answer;
        answer.resultCode = code;
        return answer;
    }
    // The body of calls without parameters.
    struct EmptyBody {
        DESCRIBED(EmptyBody)
    };

    // An empty token is sent as such; none leaves the header out.
    using Token = std::optional<std::string>;

    // These answer the request, so that the caller can abort it, or none when nothing could be sent. The callback runs
    // once in every case, also after an abort.
    template <class Callback>
    static Ptr<HttpRequest> Get(const std::string& endpointUrl, const std::string& path, const Token& authToken,
                                Callback callback) {
        return Call("GET", {}, endpointUrl, path, authToken, Reading(std::move(callback)));
    }
    // The body is a described record, or a text that the caller has prepared. `sets`: see HttpCall.
    template <class Body, class Callback>
    static Ptr<HttpRequest> Post(const Body& body, const std::string& endpointUrl, const std::string& path,
                                 const Token& authToken, Callback callback, const std::string& sets = {}) {
        std::string text;
        if constexpr (std::is_convertible_v<Body, std::string>)
            text = body;
        else
            text = Json::Write(body, BodyForm);
        return Call("POST", std::move(text), endpointUrl, path, authToken, Reading(std::move(callback)), sets);
    }

    // For all calls of backend services. One without an answer is sent again, unless it changes something and the
    // backend can't tell by an id that it has done so already.
    static Ptr<HttpRequest> Send(HttpCall call);

    // Nothing came back that says what the backend has done.
    static bool IsAnswerLost(ResultCode code);
    // The answer that is being handled now was asked for in a session that has ended since.
    static bool IsOfEndedSession();

    // How the backend's records are written.
    static constexpr Json::WriteOptions BodyForm{.SerializeEnumsAsInteger = true, .MissingTextAsEmpty = true};

    template <class Callback>
    struct ArgumentOf : ArgumentOf<decltype(&Callback::operator())> {};
    template <class Owner, class Argument>
    struct ArgumentOf<void (Owner::*)(Argument) const> {
        using Type = std::remove_cvref_t<Argument>;
    };
    template <class Owner, class Argument>
    struct ArgumentOf<void (Owner::*)(Argument)> : ArgumentOf<void (Owner::*)(Argument) const> {};
    // The record that a callback takes.
    template <class Callback>
    using AnswerTo = typename ArgumentOf<Callback>::Type;

private:
    struct Answer {
        const std::string& Endpoint;
        // Ok when there is a text to read.
        ResultCode Failure;
        const std::string& Text;
    };
    using Completion = std::function<void(const Answer& answer)>;

    template <class Callback>
    static Completion Reading(Callback callback) {
        return [callback = std::move(callback)](const Answer& answer) mutable {
            using Response = AnswerTo<Callback>;
            Response response;
            if (ResultCode failure = Read(answer, FieldTypeOf<Response>::Value, &response); failure != ResultCode::Ok)
                response = Failed<Response>(failure);
            response.endpoint = answer.Endpoint;
            callback(response);
        };
    }
    static ResultCode Read(const Answer& answer, const FieldType& type, void* response);

    static Ptr<HttpRequest> Call(std::string method, std::string body, const std::string& endpointUrl,
                                 const std::string& path, const Token& authToken, Completion completion,
                                 const std::string& sets = {});
    Routine Process(Ptr<HttpRequest> request, std::string endpointUrl, Completion completion);
    static ResultCode FailureOf(const HttpRequest& request, const std::string& endpointUrl, bool isOfThisSession);
    static void HandleUnauthorized(const std::string& body);
    static ResultCode ResultCodeFromStatus(int status);

    void Created() override;
};
