/*
 * Sends calls through HttpRequest over real sockets, to an HttpServer with handlers or a RawServer
 * with a fixed text, and checks what arrives at both ends. A call gets on while the fixture's
 * TestClient steps, so a test sends, runs the client until IsDone and reads the request
 * afterwards. What a handler writes is read once the answer has come, inside server.Run, or
 * through an atomic. Status 0 goes with a call that ended without a usable answer, and Error then
 * says why.
 */
#include <algorithm>
#include <atomic>
#include <filesystem>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/net/HttpRequest.h"
#include "engine/net/server/HttpServer.h"
#include "tests/engine/net/RawServer.h"
#include "tests/support/engine/TestClient.h"

namespace {

class HttpNetworkTest : public testing::Test {
protected:
    // Steps the client until the request is done. If RunUntil gives up, the failure names the URL
    // and the request is returned unfinished, so the checks of the caller still run. ASSERT_TRUE
    // would not compile here, as the method returns a value.
    Ptr<HttpRequest> Get(HttpCall call) {
        auto request = HttpRequest::Send(std::move(call));
        EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); })) << request->Call().Url;
        return request;
    }

    // A member of the fixture, so it outlives the servers and requests that are local to a test.
    TestClient client;
};

TEST_F(HttpNetworkTest, BringsTheCallAcrossAndTheAnswerBack) {
    ServerRequest received;
    HttpServer server;
    // The path has a space and a letter beyond ASCII, and the call uses it unescaped. The handler
    // is reached only if both sides agree on how such characters travel.
    server.Handlers.Add("POST", "/account/ä b", [&](const ServerRequest& request) {
        received = request;
        return ServerReply{.Body = "thanks", .Status = 201, .Headers = {{"X-Number", "7"}}};
    });
    server.Start();

    // The body is three bytes with a zero in the middle. Its length is given because a string made
    // from the literal alone would end after "{".
    auto request =
        Get({.Url = server.Url() + "/account/ä b?lang=x%20y",
             .Method = "POST",
             .Headers = {{"content-type", "application/json"}, {"clientsessionid", ""}, {"authorization", "Bearer "}},
             .Body = std::string("{\0}", 3)});
    EXPECT_TRUE(request->IsSuccess()) << request->Error();
    EXPECT_EQ(request->Status(), 201);
    EXPECT_EQ(request->Body(), "thanks");
    EXPECT_EQ(request->Header("x-number"), "7");

    EXPECT_EQ(received.Parameter("lang"), "x y");
    EXPECT_EQ(received.Body, std::string("{\0}", 3));
    // In the order of the call, behind what the network adds.
    std::vector<std::string> names;
    for (const HttpHeader& header : received.Headers)
        names.push_back(header.Name);
    // Cuts off what the network put in front. If "content-type" is missing, find returns the end
    // and the list becomes empty; resize then fills it with three empty names, so the comparison
    // fails without reading beyond the list.
    names.erase(names.begin(), std::find(names.begin(), names.end(), "content-type"));
    names.resize(3);
    EXPECT_EQ(names, (std::vector<std::string>{"content-type", "clientsessionid", "authorization"}));
    // The call sent "Bearer " with a space at its end. White space around a value is not part of
    // it in HTTP, so it arrives without.
    EXPECT_EQ(received.Header("authorization"), "Bearer");
}

TEST_F(HttpNetworkTest, AsksAProxyForAllButThisMachine) {
    HttpServer server;
    server.Handlers.Add("GET", "/here", [](const ServerRequest&) { return ServerReply{.Body = "yes"}; });
    server.Start();
    RawServer proxy("HTTP/1.1 200 OK\r\ncontent-length: 11\r\n\r\nby a proxy!");
    // The variable belongs to the whole process. It is removed at the end, or later tests would
    // ask a proxy that is gone.
    setenv("http_proxy", proxy.Url().c_str(), true);
    // The proxy would have said "by a proxy!", so "yes" can only have come directly.
    EXPECT_EQ(Get({.Url = server.Url() + "/here"})->Body(), "yes");
    // Names under .invalid never resolve, so this answer can only come through the proxy.
    EXPECT_EQ(Get({.Url = "http://elsewhere.invalid/here"})->Body(), "by a proxy!");
    unsetenv("http_proxy");
}

TEST_F(HttpNetworkTest, ManyAtOnceAreAllAnsweredAndOneCanBeAborted) {
    HttpServer server;
    server.Handlers.Add("GET", "/*", [](const ServerRequest& request) { return ServerReply{.Body = request.Query}; });
    server.Handlers.Add("GET", "/slow", [](const ServerRequest&) { return ServerReply{.Delay = 60}; });
    server.Start();

    auto slow = HttpRequest::Send({.Url = server.Url() + "/slow"});
    std::vector<Ptr<HttpRequest>> requests;
    for (int i = 0; i < 300; i++)
        requests.push_back(HttpRequest::Send({.Url = server.Url() + "/echo?" + std::to_string(i)}));
    EXPECT_TRUE(client.RunUntil([&] {
        return std::all_of(requests.begin(), requests.end(), [](auto& request) { return request->IsDone(); });
    }));
    // Each call asked for its own number, as in "/echo?17", and must get "17" back. Answers that
    // were swapped between calls would show here.
    for (size_t i = 0; i < requests.size(); i++)
        EXPECT_EQ(requests[i]->Body(), std::to_string(i)) << requests[i]->Error();

    EXPECT_FALSE(slow->IsDone());
    // An abort takes effect in the next step of the client, hence the Step before IsDone is
    // checked.
    slow->Abort();
    client.Step();
    EXPECT_TRUE(slow->IsDone());
    EXPECT_EQ(slow->Status(), 0);
}

// A server that closes each connection which was in use before, once it has done what it was asked for.
TEST_F(HttpNetworkTest, WhatChangesSomethingIsSentOnce) {
    // POST and DELETE may arrive once only, even with an empty body, as the server may have acted
    // before the connection broke. A GET changes nothing and is sent a second time.
    struct {
        const char* Method;
        const char* Body;
        int Arrivals;
    } cases[] = {{"POST", "{}", 1}, {"POST", "", 1}, {"DELETE", "", 1}, {"GET", "", 2}};
    for (auto& [method, body, arrivals] : cases) {
        int arrived = 0;
        HttpServer server;
        server.Handlers.Add("GET", "/first", [](const ServerRequest&) { return ServerReply{}; });
        // The first arrival is counted and gets status 0, which closes the connection without an
        // answer; later ones get 200. So a GET arrives twice and ends with 200, while a POST
        // arrives once and ends with 0.
        server.Handlers.Add(method, "/buy",
                            [&](const ServerRequest&) { return ServerReply{.Status = ++arrived == 1 ? 0 : 200}; });
        server.Start();
        // Leaves behind a used connection for the next call. The rule under test is about such
        // connections.
        EXPECT_TRUE(Get({.Url = server.Url() + "/first"})->IsSuccess());
        auto request = Get({.Url = server.Url() + "/buy", .Method = method, .Body = body});
        // The handler changes the plain int on the server's side, so it is read inside server.Run.
        server.Run([&] { EXPECT_EQ(arrived, arrivals) << method << " " << body; });
        EXPECT_EQ(request->Status(), arrivals == 1 ? 0 : 200) << request->Error();
    }
}

TEST_F(HttpNetworkTest, WhatIsAbortedIsNotSentAgain) {
    // Atomic, as the client's loop reads it while the handler may be counting.
    std::atomic<int> arrived = 0;
    HttpServer server;
    server.Handlers.Add("POST", "/buy", [&](const ServerRequest&) {
        ++arrived;
        return ServerReply{.Delay = 0.2};
    });
    // The server reads on where it has answered, so a second call would be read before this is over.
    server.Handlers.Add("GET", "/later", [](const ServerRequest&) { return ServerReply{.Delay = 0.4}; });
    server.Start();
    auto purchase = HttpRequest::Send({.Url = server.Url() + "/buy", .Method = "POST", .Body = "{}"});
    // Aborting before the call has arrived would prove nothing, as it might never have been sent.
    // The delay of 0.2 seconds keeps it unanswered until the abort.
    EXPECT_TRUE(client.RunUntil([&] { return arrived == 1; }));
    purchase->Abort();
    EXPECT_TRUE(Get({.Url = server.Url() + "/later"})->IsSuccess());
    EXPECT_EQ(arrived, 1);
}

TEST_F(HttpNetworkTest, BrokenServersEndInAnError) {
    using Then = RawServer::Then;
    // What the server says, what it does then, and a part of the error that the call must end
    // with. The two that repeat for ever have no end of their own: one sends an endless body, the
    // other endless headers.
    struct {
        std::string Answer;
        Then After;
        const char* Error;
    } cases[] = {
        {"", Then::Close, "unknown HTTP error"},
        {"", Then::BeSilent, "Timeout"},
        {"HTTP/1.1 200 O", Then::Close, "unknown HTTP error"},
        {"HTTP/1.1 200 OK\r\ncontent-le", Then::BeSilent, "Timeout"},
        {"HTTP/1.1 200 OK\r\ncontent-length: 10\r\n\r\nhalf", Then::Close, "unknown HTTP error"},
        {"HTTP/1.1 200 OK\r\ncontent-length: -1\r\n\r\n", Then::Close, "unknown HTTP error"},
        {"HTTP/1.1 200 OK\r\ntransfer-encoding: chunked\r\n\r\nzz\r\n", Then::Close, "unknown HTTP error"},
        {"\x16\x03\x01 <html>", Then::Close, "unknown HTTP error"},
        {"HTTP/1.1 200 OK\r\n\r\n" + std::string(100'000, 'x'), Then::RepeatForEver, "too long"},
        {"HTTP/1.1 200 OK\r\n" + std::string(60'000, 'x') + ": y\r\n", Then::RepeatForEver, "unknown HTTP error"},
    };
    for (auto& [answer, after, error] : cases) {
        RawServer server(answer, after);
        // A silent server is given up after 0.3 seconds to keep the test short. The others get 10,
        // so that their own error comes before a timeout. With at most 1'000'000 bytes, the
        // endless body is too long after about ten rounds of 100'000.
        double timeout = after == Then::BeSilent ? 0.3 : 10;
        auto request = Get({.Url = server.Url(), .Timeout = timeout, .MostBytes = 1'000'000});
        EXPECT_EQ(request->Status(), 0);
        EXPECT_NE(request->Error().find(error), std::string::npos)
            << request->Error() << " for " << answer.substr(0, 60);
    }
}

TEST_F(HttpNetworkTest, WhatCannotBeSentEndsInAnError) {
    // A port where nobody is expected to listen, a scheme other than HTTP, and texts that are no
    // complete URL. Each must still become done with an error, as Get waits for that.
    for (const char* url : {"http://127.0.0.1:1/", "file:///etc/hostname", "nowhere", ""})
        EXPECT_TRUE(Get({.Url = url})->Error().starts_with("unknown HTTP error")) << url;
}

TEST_F(HttpNetworkTest, NoHeaderBringsInAnother) {
    HttpServer server;
    int arrived = 0;
    server.Handlers.Add("GET", "/", [&](const ServerRequest&) {
        arrived++;
        return ServerReply{};
    });
    server.Start();
    // Written out as it is, the line break in the value would end header "a" and begin an
    // "authorization" of its own. The call has to fail before anything reaches the handler.
    auto request = Get({.Url = server.Url(), .Headers = {{"a", "b\r\nauthorization: c"}}});
    EXPECT_TRUE(request->Error().starts_with("unknown HTTP error")) << request->Error();
    server.Run([&] { EXPECT_EQ(arrived, 0); });
}

TEST_F(HttpNetworkTest, RedirectsLeaveTheTokenBehind) {
    HttpServer other, server;
    // Puts into the body what arrived: "GET 12" is a GET with authorization "1", x-token "2" and
    // no body, and "POST {}" is a POST that kept its body but lost both headers.
    auto tell = [](const ServerRequest& request) {
        return ServerReply{.Body = request.Method + " " + request.Header("authorization") + request.Header("x-token") +
                                   request.Body};
    };
    // The handler lives longer than the parameters of this lambda, so it copies them.
    auto leadTo = [](std::string url, int status) {
        return [=](const ServerRequest&) { return ServerReply{.Status = status, .Headers = {{"Location", url}}}; };
    };
    other.Handlers.Add("GET", "/there", tell);
    other.Handlers.Add("POST", "/there", tell);
    other.Start();
    server.Handlers.Add("GET", "/here", tell);
    server.Start();

    // A 302 turns the POST into a GET without a body, a 307 keeps both. Headers go along to
    // "/here" on the same server but not to the other one, which differs only in its port. The
    // last two rows must fail, and have no body.
    struct {
        std::string Location;
        int Status;
        const char* Body;
    } cases[] = {{"/here", 302, "GET 12"},
                 {other.Url() + "/there", 302, "GET "},
                 {other.Url() + "/there", 307, "POST {}"},
                 {"file:///etc/hostname", 302, ""},
                 // Leads to itself.
                 {"/start", 307, ""}};
    for (auto& [location, status, body] : cases) {
        // The server is already running, so its handlers are changed inside Run. Each round adds
        // "/start" anew, and the latest has to count.
        server.Run([&] { server.Handlers.Add("POST", "/start", leadTo(location, status)); });
        auto request = Get({.Url = server.Url() + "/start",
                            .Method = "POST",
                            .Headers = {{"authorization", "1"}, {"x-token", "2"}},
                            .Body = "{}"});
        EXPECT_EQ(request->Body(), body) << location << " " << request->Error();
        EXPECT_EQ(request->IsSuccess(), *body != 0) << location;
    }
}

TEST_F(HttpNetworkTest, AFileAppearsOnlyWhenItIsComplete) {
    std::string folder = Files::Join(Files::CacheFolder(), "films"), file = Files::Join(folder, "intro.mp4");
    std::string film(3'000'000, 'x');
    HttpServer server;
    server.Handlers.Add("GET", "/film", [&](const ServerRequest&) { return ServerReply{.Body = film}; });
    server.Start();
    RawServer half("HTTP/1.1 200 OK\r\ncontent-length: 10\r\n\r\nhalf");

    EXPECT_FALSE(Get({.Url = half.Url(), .File = file})->IsSuccess());
    EXPECT_FALSE(Get({.Url = server.Url() + "/missing", .File = file})->IsSuccess());
    // Neither the broken download nor the 404 may leave anything behind, not even a part under
    // another name. is_empty throws for a folder that does not exist, so the folder must have been
    // made.
    EXPECT_TRUE(std::filesystem::is_empty(folder));

    // Two downloads into the same file at once. One of them may fail, but the file must be one
    // whole film and no mixture.
    auto second = HttpRequest::Send({.Url = server.Url() + "/film", .File = file});
    auto request = Get({.Url = server.Url() + "/film", .File = file});
    EXPECT_TRUE(client.RunUntil([&] { return second->IsDone(); }));
    EXPECT_TRUE(request->IsSuccess() || second->IsSuccess());
    EXPECT_EQ(Files::Read(file), film);

    // The file exists by now and is replaced. Its bytes go to the disk and not into Body, but they
    // still count in BytesReceived and Progress.
    request = Get({.Url = server.Url() + "/film", .File = file});
    EXPECT_TRUE(request->IsSuccess()) << request->Error();
    EXPECT_EQ(request->Body(), "");
    EXPECT_EQ(request->BytesReceived(), 3'000'000);
    EXPECT_EQ(request->Progress(), 1);
    EXPECT_EQ(Files::Read(file), film);

    // No folder can be made under /proc, so the call fails although the server has the film.
    EXPECT_FALSE(Get({.Url = server.Url() + "/film", .File = "/proc/nowhere/film"})->IsSuccess());
}

}  // namespace
