#include "engine/net/HttpRequest.h"

#include <gtest/gtest.h>

#include "engine/net/ExpectedAnswer.h"
#include "tests/support/engine/FakeHttp.h"
#include "tests/support/engine/TestClient.h"

namespace {

TEST(HttpRequest, IsDoneInALaterFrame) {
    TestClient client;
    FakeHttp http;
    http.Answer("POST", "/account/login", {.Body = "welcome"});

    auto request = HttpRequest::Send({.Url = "http://any/account/login?lang=de",
                                      .Method = "POST",
                                      .Headers = {{"authorization", "Bearer 1"}},
                                      .Body = "{}"});
    EXPECT_FALSE(request->IsDone());
    client.Step();
    EXPECT_TRUE(request->IsSuccess());
    EXPECT_EQ(request->Body(), "welcome");

    ASSERT_EQ(http.RequestsTo("/account/login").size(), 1u);
    EXPECT_EQ(http.Requests[0].Parameter("lang"), "de");
    EXPECT_EQ(http.Requests[0].Header("Authorization"), "Bearer 1");
    EXPECT_EQ(http.Requests[0].Body, "{}");
}

TEST(HttpRequest, FailuresSayWhy) {
    TestClient client;
    FakeHttp http;
    http.Answer("GET", "/shop/*",
                {{.Status = 500}, {.Status = 0}, {.Body = "{}", .Delay = 9}, {.Body = "{}", .Delay = 1}});
    struct {
        int Status;
        const char* Error;
    } cases[] = {{500, "HTTP status 500"}, {0, "unknown HTTP error: closed"}, {0, "Timeout"}, {200, ""}};
    for (auto& [status, error] : cases) {
        auto request = HttpRequest::Send({.Url = "http://any/shop/list", .Timeout = 5});
        client.Run(6);
        EXPECT_TRUE(request->IsDone());
        EXPECT_EQ(request->Status(), status);
        EXPECT_EQ(request->Error(), error);
        EXPECT_EQ(request->IsSuccess(), status == 200);
    }
}

TEST(HttpRequest, AnAbortedOneIsDoneWithoutAnAnswer) {
    TestClient client;
    FakeHttp http;
    http.Answer("GET", "/slow", {.Delay = 1});
    auto request = HttpRequest::Send({.Url = "http://any/slow"});
    client.Step();
    request->Abort();
    EXPECT_FALSE(request->IsDone());
    client.Step();
    EXPECT_TRUE(request->IsDone());
    EXPECT_TRUE(request->IsAborted());
    client.Run(2);
    EXPECT_EQ(request->Status(), 0);
}

TEST(ExpectedAnswer, OnlyTheLastTicketIsValid) {
    ExpectedAnswer answer;
    auto first = answer.Expect();
    EXPECT_TRUE(first);
    auto second = answer.Expect();
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);
    answer.GiveUp();
    EXPECT_FALSE(second);
}

}  // namespace
