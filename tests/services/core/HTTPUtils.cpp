/*
 * Sends requests through HTTPUtils to a scripted HTTP layer and checks the outgoing headers and
 * bodies and the result code that a reply turns into. Caller sets up the client; its Call scripts
 * one reply, sends one GET, moves the simulated time on and hands back what the callback received.
 * Disconnect reasons pile up in a Caller, so each table row builds a new one. The last test adds
 * no HTTPUtils to its client, which makes sending impossible.
 */
#include "services/core/HTTPUtils.h"

#include <gtest/gtest.h>

#include "services/core/Analytics.h"
#include "services/core/ServicesManager.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestClient.h"

namespace {

// A client with the request layer, and what its dialogs were asked to show.
struct Caller {
    TestClient Client;
    FakeHttp Http;
    std::vector<DisconnectReason> Disconnects;

    // The Disconnect handler captures this, so a Caller must stay where it was built for as long
    // as the handlers can be called.
    Caller() {
        Client.Add<HTTPUtils>();
        auto root = Client.Add<ServicesManager>();
        root->Init(Make<ServicesSettings>());
        root->SetAllowReconnect(false);
        ServicesManager::SetHandlers(
            {.Progress = [](ProgressCode) {},
             .Disconnect = [this](ServiceEnum, DisconnectReason reason, float) { Disconnects.push_back(reason); }});
    }

    HTTPUtils::BaseResult Call(ServerReply reply) {
        Http.Answer("GET", "/shop/list", reply);
        // Starts from ClientError, which no test here expects, so a callback that never came
        // cannot pass for a result. The callback writes to this local variable, so the request has
        // to be over before Call returns.
        HTTPUtils::BaseResult answer{.resultCode = ResultCode::ClientError};
        HTTPUtils::Get("http://any/shop", "list", "secret",
                       [&](const HTTPUtils::BaseResult& result) { answer = result; });
        Client.Run(0.1);
        if (reply.Delay > 0)
            Client.Step(reply.Delay);
        // What is lost leaves again for a while.
        Client.Run(reply.Status == 0 ? 16 : 0.1);
        return answer;
    }
};

}  // namespace

TEST(HTTPUtils, SendsItsHeadersInOrder) {
    Caller caller;
    caller.Http.Answer("POST", "/shop/*", {.Body = "{}"});
    auto ignore = [](const HTTPUtils::BaseResult&) {};
    HTTPUtils::Post(HTTPUtils::EmptyBody(), "http://any/shop", "buy", "secret", ignore);
    // An empty token still makes an authorization header, while std::nullopt below leaves it out,
    // hence two headers instead of three. The empty name keeps its slash: the path is /shop/.
    HTTPUtils::Post(HTTPUtils::EmptyBody(), "http://any/shop", "", "", ignore);
    HTTPUtils::Post("as it is", "http://any/shop", "buy", std::nullopt, ignore);

    // No frame has run since the posts, so Post itself must hand the requests over.
    auto& sent = caller.Http.Requests;
    ASSERT_EQ(sent.size(), 3u);
    ASSERT_EQ(sent[0].Headers.size(), 3u);
    EXPECT_EQ(sent[0].Headers[0].Name + ": " + sent[0].Headers[0].Value,
              "content-type: application/json; charset=UTF-8");
    EXPECT_EQ(sent[0].Headers[1].Name + ": " + sent[0].Headers[1].Value,
              "clientsessionid: " + Analytics::ClientSessionId());
    EXPECT_EQ(sent[0].Headers[2].Name + ": " + sent[0].Headers[2].Value, "authorization: Bearer secret");
    EXPECT_EQ(sent[0].Body, "{}");
    EXPECT_EQ(sent[1].Path, "/shop/");
    EXPECT_EQ(sent[1].Header("authorization"), "Bearer ");
    EXPECT_EQ(sent[2].Headers.size(), 2u);
    EXPECT_EQ(sent[2].Body, "as it is");
}

TEST(HTTPUtils, EndsEveryCallWithItsResultCode) {
    using enum ResultCode;
    struct Case {
        ServerReply Reply;
        ResultCode Code;
    };
    // A body without resultCode counts as Ok. 419 and 420 lie between named codes but have no name
    // of their own, so they end as Unknown, as does 500. A cut-off body fails as a whole, even
    // though its resultCode 0 could be read.
    const Case cases[] = {
        {{.Body = "{}"}, Ok},
        // Numbers without a name travel unchanged.
        {{.Body = R"({"resultCode": 400})"}, static_cast<ResultCode>(400)},
        {{.Status = 0}, HTTPError},
        {{.Body = "{}", .Delay = 1000}, HTTPError},
        {{.Status = 400}, ClientHttpErrorBadRequest},
        {{.Status = 418}, ClientHttpErrorIMATeapot},
        {{.Status = 419}, ClientHttpErrorUnknown},
        {{.Status = 420}, ClientHttpErrorUnknown},
        {{.Status = 421}, ClientHttpErrorMisdirectedRequest},
        {{.Status = 451}, ClientHttpErrorUnavailableForLegalReasons},
        {{.Status = 500}, ClientHttpErrorUnknown},
        {{.Body = "<html>"}, ClientHttpErrorExceptionDecodingResponse},
        {{.Body = R"({"resultCode": 0, "endp)"}, ClientHttpErrorExceptionDecodingResponse},
        {{.Body = R"({"resultCode": "no number"})"}, ClientHttpErrorExceptionDecodingResponse},
        {{.Body = ""}, ClientHttpErrorExceptionDecodingResponse},
        {{.Body = "null"}, ClientHttpErrorExceptionDecodingResponse},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(std::to_string(row.Reply.Status) + " " + row.Reply.Body);
        Caller caller;
        auto answer = caller.Call(row.Reply);
        EXPECT_EQ(answer.resultCode, row.Code);
        EXPECT_EQ(answer.endpoint, "http://any/shop");
        EXPECT_TRUE(caller.Disconnects.empty());
    }
}

TEST(HTTPUtils, TellsThePlayerOfARefusedSession) {
    struct Case {
        std::string Body;
        DisconnectReason Reason;
    };
    // The body decides the reason but not the result code. 62 leads to LoggedInElsewhere; the
    // other bodies, even a valid object with text behind it, fall back to ServicesDown.
    const Case cases[] = {{R"({"resultCode": 62})", DisconnectReason::LoggedInElsewhere},
                          {R"({"resultCode": 4})", DisconnectReason::ServicesDown},
                          {"", DisconnectReason::ServicesDown},
                          {"<html>", DisconnectReason::ServicesDown},
                          {R"({"resultCode": 62}<html>)", DisconnectReason::ServicesDown}};
    for (const Case& row : cases) {
        SCOPED_TRACE(row.Body);
        Caller caller;
        EXPECT_EQ(caller.Call({.Body = row.Body, .Status = 401}).resultCode, ResultCode::ClientHttpErrorUnauthorized);
        EXPECT_EQ(caller.Disconnects, std::vector{row.Reason});
    }
}

TEST(HTTPUtils, AnswersAtOnceWhenItCannotSend) {
    TestClient client;
    HTTPUtils::BaseResult answer;
    // Get calls back before it returns, so the callback runs when the caller does not yet hold the
    // request.
    auto request =
        HTTPUtils::Get("http://any", "x", std::nullopt, [&](const HTTPUtils::BaseResult& result) { answer = result; });
    EXPECT_FALSE(request);
    EXPECT_EQ(answer.resultCode, ResultCode::HTTPInternalError);
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"HTTPUtils instance is null for http://any/x"});
}
