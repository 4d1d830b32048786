/*
 * Checks how HttpRequest behaves over time, with FakeHttp giving the answers and recording what
 * was sent. Requests change state while TestClient steps or runs for a number of seconds, so the
 * tests send, let time pass and compare. Calls with the same Sets value wait for each other, and
 * those with IsRepeated leave again after a loss. The last test covers the tickets of
 * ExpectedAnswer, which tell a current question from an outdated one.
 */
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
    // The answer has no delay, yet the request is not done before the next step.
    EXPECT_FALSE(request->IsDone());
    client.Step();
    EXPECT_TRUE(request->IsSuccess());
    EXPECT_EQ(request->Body(), "welcome");

    // ASSERT ends the test here, as the lines below would read beyond an empty list.
    ASSERT_EQ(http.RequestsTo("/account/login").size(), 1u);
    EXPECT_EQ(http.Requests[0].Parameter("lang"), "de");
    EXPECT_EQ(http.Requests[0].Header("Authorization"), "Bearer 1");
    EXPECT_EQ(http.Requests[0].Body, "{}");
}

TEST(HttpRequest, FailuresSayWhy) {
    TestClient client;
    FakeHttp http;
    // The timeout of 5 seconds lies between the delays: 9 runs into it, 1 does not. Running for 6
    // seconds is enough for each row to end.
    const struct {
        ServerReply Reply;
        int Status;
        const char* Error;
    } cases[] = {{{.Status = 500}, 500, "HTTP status 500"},
                 {{.Status = 0}, 0, "unknown HTTP error: closed"},
                 {{.Body = "{}", .Delay = 9}, 0, "Timeout"},
                 {{.Body = "{}", .Delay = 1}, 200, ""}};
    for (const auto& [reply, status, error] : cases) {
        http.Answer("GET", "/shop/*", reply);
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
    // Lets the request get under way first, so that the abort meets a call that is waiting for its
    // answer.
    client.Step();
    request->Abort();
    EXPECT_FALSE(request->IsDone());
    client.Step();
    EXPECT_TRUE(request->IsDone());
    EXPECT_TRUE(request->IsAborted());
    // Goes past the delay of one second. An answer that comes late must not change the aborted
    // request.
    client.Run(2);
    EXPECT_EQ(request->Status(), 0);
}

TEST(HttpRequest, CallsThatSetTheSameThingLeaveInOrder) {
    TestClient client;
    FakeHttp http;
    std::string arrived;
    // Notes each body when the call arrives, a second before its answer, so the string shows the
    // order of leaving.
    http.Handlers.Add("POST", "*", [&](const ServerRequest& request) {
        arrived += request.Body;
        return ServerReply{.Body = request.Body, .Delay = 1};
    });
    auto set = [](const char* what, const char* path, const char* value) {
        return HttpRequest::Send(
            {.Url = std::string("http://any/") + path, .Method = "POST", .Body = value, .Sets = what});
    };
    set("lamp", "colour", "a");
    // Waits behind "a". The next call has the same thing and path, so "c" goes in its place and
    // its answer serves both.
    const Ptr<HttpRequest> replaced = set("lamp", "colour", "b");
    set("lamp", "colour", "c");
    const Ptr<HttpRequest> waiting = set("lamp", "break", "d");
    // Does not take the place of "c", as another call stands between them.
    const Ptr<HttpRequest> underWay = set("lamp", "colour", "e");
    set("door", "colour", "f");
    // "a" and "f" are the first for the lamp and the door and leave at once. The others for the
    // lamp wait.
    EXPECT_EQ(arrived, "af");
    client.Run(1.1);
    EXPECT_EQ(arrived, "afc");
    EXPECT_FALSE(replaced->IsDone());
    // "d" is still waiting, so it never leaves, and "e" follows when "c" has been answered.
    waiting->Abort();
    client.Run(1.1);
    EXPECT_EQ(replaced->Body(), "c") << "The newest has taken its place.";
    EXPECT_TRUE(waiting->IsDone());
    EXPECT_EQ(arrived, "afce");
    // The next call leaves as soon as the one under way is aborted.
    const Ptr<HttpRequest> last = set("lamp", "colour", "g");
    underWay->Abort();
    client.Run(1.2);
    EXPECT_EQ(last->Body(), "g");
    EXPECT_EQ(arrived, "afceg");
}

TEST(HttpRequest, ALostCallLeavesAgain) {
    // One closes without an answer; the other stays silent longer than any timeout here.
    const ServerReply lost{.Status = 0}, silent{.Delay = 1e9};
    struct Case {
        // One for each try. A list that is too short goes on with its last, as {lost} has to serve
        // five tries.
        std::vector<ServerReply> Replies;
        double SecondsToEnd;
        int Status;
        size_t Tries;
    };
    // The first row ends after pauses of 1 + 2 = 3 seconds, the second after 1 + 2 + 4 + 8 = 15,
    // when the fifth try is lost too. A 503 is worth another try, a 500 is not. With silence
    // throughout, the second try lasts until the timeout of the whole call at 30 seconds.
    const Case cases[] = {
        // After pauses of 1, 2, 4 and 8 seconds.
        {{lost, {.Status = 503}, {.Body = "there"}}, 3, 200, 3},
        {{lost}, 15, 0, 5},
        {{{.Status = 500}}, 0, 500, 1},
        // The old connection is dead, a new one would work: 10 seconds of silence and the first pause.
        {{silent, {.Body = "there"}}, 11, 200, 2},
        {{silent}, 30, 0, 2},
        // Slow, but never silent.
        {{{.Body = std::string(100, 'x'), .Delay = 20}}, 20, 200, 1},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(std::to_string(row.SecondsToEnd) + " s");
        TestClient client;
        FakeHttp http;
        http.Answer("POST", "/deck", row.Replies);
        auto request =
            HttpRequest::Send({.Url = "http://any/deck", .Method = "POST", .Timeout = 30, .IsRepeated = true});
        // Looks half a second before the expected end and again half a second after it. A row of 0
        // seconds has no time before its end to look at.
        if (row.SecondsToEnd > 0) {
            client.Run(row.SecondsToEnd - 0.5);
            EXPECT_FALSE(request->IsDone());
        }
        client.Run(1);
        EXPECT_TRUE(request->IsDone());
        EXPECT_EQ(request->Status(), row.Status);
        EXPECT_EQ(http.Requests.size(), row.Tries);
    }
}

TEST(HttpRequest, AnAbortedOneDoesNotLeaveAgain) {
    TestClient client;
    FakeHttp http;
    http.Answer("GET", "/deck", {.Status = 0});
    auto request = HttpRequest::Send({.Url = "http://any/deck", .IsRepeated = true});
    // The first try is lost by now and the pause of one second is running. The 5 seconds after the
    // abort would have room for further tries.
    client.Run(0.5);
    request->Abort();
    client.Run(5);
    EXPECT_TRUE(request->IsDone());
    EXPECT_EQ(http.Requests.size(), 1u);
}

TEST(ExpectedAnswer, OnlyTheLastTicketIsValid) {
    ExpectedAnswer answer;
    auto first = answer.Expect();
    EXPECT_TRUE(first);
    auto second = answer.Expect();
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);
    // Makes the last ticket invalid without handing out a new one.
    answer.GiveUp();
    EXPECT_FALSE(second);
}

}  // namespace
