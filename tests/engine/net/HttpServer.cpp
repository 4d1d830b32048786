/*
 * Tests HttpServer from outside, with HttpRequest, with raw bytes through RawServer::Ask and with
 * WebSockets opened by hand. Handlers are added before Start, and what they write is looked at
 * inside server.Run. Where a test waits for a handler, it puts such a Run into client.RunUntil, so
 * the client keeps stepping meanwhile.
 */
#include "engine/net/server/HttpServer.h"

#include <sys/socket.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/net/HttpRequest.h"
#include "engine/net/server/SocketIoServer.h"
#include "tests/engine/net/RawServer.h"
#include "tests/support/engine/Loopback.h"
#include "tests/support/engine/TestClient.h"

namespace {

TEST(HttpServer, BadRequestsAreRefusedAndHarmNobodyElse) {
    TestClient client;
    // The small limits make the refusals quick. A content-length of 1000 is refused with 413
    // though no body follows, and requests that never become complete are dropped after 0.3
    // seconds.
    HttpServer server({.MostBodyBytes = 100, .MostSeconds = 0.3});
    server.Handlers.Add("GET", "/", [](const ServerRequest&) { return ServerReply{.Body = "fine"}; });
    // "-1" would pass as a number in a careless parser, but it is no pair of hex digits. The
    // handler is found only if the text is left alone.
    server.Handlers.Add("GET", "/%-1", [](const ServerRequest&) { return ServerReply{}; });
    // The return type is spelled out because the lambda only throws, and would otherwise return
    // void.
    server.Handlers.Add("GET", "/broken", [](const ServerRequest&) -> ServerReply { throw std::runtime_error("oh"); });
    server.Handlers.Add("GET", "/closed", [](const ServerRequest&) { return ServerReply{.Status = 0}; });
    server.Start();

    struct {
        std::string Request;
        const char* Answer;
    } cases[] = {
        {"GET / HTTP/1.0\r\n\r\n", "HTTP/1.1 200 "},
        {"GET /broken HTTP/1.0\r\n\r\n", "HTTP/1.1 500 "},
        {"GET /closed HTTP/1.0\r\n\r\n", ""},
        // What is no escape stays as it is.
        {"GET /%zz%4 HTTP/1.0\r\n\r\n", "HTTP/1.1 404 "},
        {"GET /%-1 HTTP/1.0\r\n\r\n", "HTTP/1.1 200 "},
        {"POST / HTTP/1.0\r\ncontent-length: 1000\r\n\r\n", "HTTP/1.1 413 "},
        {"GET / HTTP/1.1\r\nx: " + std::string(100'000, 'x'), "HTTP/1.1 400 "},
        {"\x16\x03\x01 nonsense\r\n\r\n", "HTTP/1.1 400 "},
        {"GET / HT", ""},
        {"", ""},
    };
    for (auto& [request, beginning] : cases) {
        std::string answer = RawServer::Ask(server.Port(), request);
        // "HTTP/1.1 200 " has 13 characters, so just the version and status are compared. Where
        // nothing is expected, the connection must end without a single byte.
        EXPECT_EQ(answer.substr(0, 13), beginning) << request.substr(0, 50);
    }
    // Only the exception of the handler is reported. Refused requests must not show up as errors.
    EXPECT_EQ(client.TakeErrors(), std::vector<std::string>{"std::runtime_error: oh"});

    auto request = HttpRequest::Send({.Url = server.Url()});
    EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); }));
    EXPECT_EQ(request->Body(), "fine");
}

TEST(HttpServer, TwoRequestsInOneConnectionAreBothAnswered) {
    TestClient client;
    HttpServer server;
    server.Handlers.Add("GET", "/", [](const ServerRequest&) { return ServerReply{.Body = "first"}; });
    server.Handlers.Add("GET", "/x", [](const ServerRequest&) { return ServerReply{.Body = "second"}; });
    server.Start();
    // Both requests are written at once, so the second is there before the first is answered. The
    // second is HTTP/1.0, which lets the server close the connection, and Ask reads until then.
    const std::string answers = RawServer::Ask(server.Port(), "GET / HTTP/1.1\r\n\r\nGET /x HTTP/1.0\r\n\r\n");
    // If "first" is missing, find returns the largest number and this fails. A missing "second" is
    // noticed by the next line.
    EXPECT_LT(answers.find("first"), answers.find("second"));
    EXPECT_TRUE(answers.ends_with("second"));
}

TEST(HttpServer, APostponedAnswerHoldsNobodyElseUp) {
    TestClient client;
    // Holds the callback that releases the postponed answer. As long as it is empty, the handler
    // has not been asked.
    std::function<void()> send;
    HttpServer server;
    server.Handlers.Add("GET", "/later", [&](const ServerRequest&) {
        return ServerReply{.Body = "late", .Postpone = [&](auto whenReady) { send = std::move(whenReady); }};
    });
    server.Handlers.Add("GET", "/", [](const ServerRequest&) { return ServerReply{.Body = "fine"}; });
    server.Start();

    auto late = HttpRequest::Send({.Url = server.Url() + "/later"});
    EXPECT_TRUE(client.RunUntil([&] {
        bool hasAsked = false;
        server.Run([&] { hasAsked = send != nullptr; });
        return hasAsked;
    }));
    // Sent while the first call is still open, so its answer shows that the wait blocks no one.
    auto other = HttpRequest::Send({.Url = server.Url()});
    EXPECT_TRUE(client.RunUntil([&] { return other->IsDone(); }));
    EXPECT_FALSE(late->IsDone());
    send();
    EXPECT_TRUE(client.RunUntil([&] { return late->IsDone(); }));
    EXPECT_EQ(late->Body(), "late");
}

TEST(HttpServer, AnswersUnderWayAreSentBeforeTheEnd) {
    TestClient client;
    int asked = 0;
    HttpServer server;
    server.Handlers.Add("GET", "/", [&](const ServerRequest&) {
        asked++;
        return ServerReply{.Body = "late", .Delay = 0.3};
    });
    server.Start();

    auto request = HttpRequest::Send({.Url = server.Url()});
    auto hasAsked = [&] {
        bool has = false;
        server.Run([&] { has = asked > 0; });
        return has;
    };
    // Stopping before the handler was asked would leave no answer under way, and nothing would be
    // tested.
    EXPECT_TRUE(client.RunUntil(hasAsked));
    // Comes within the delay of 0.3 seconds. The answer must still reach the client.
    server.Stop();
    EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); }));
    EXPECT_EQ(request->Body(), "late");
}

TEST(HttpServer, RepeatsWhatIsToBeDoneEverySoOften) {
    TestClient client;
    int repeated = 0;
    HttpServer server;
    server.Every(0.01, [&] { repeated++; });
    server.Start();
    EXPECT_TRUE(client.RunUntil([&] {
        bool hasRepeated = false;
        // One call could also come from the start alone, so it takes two to show a repetition.
        server.Run([&] { hasRepeated = repeated > 1; });
        return hasRepeated;
    }));
}

TEST(HttpServer, StartsAgainOnItsPort) {
    TestClient client;
    HttpServer server;
    server.Handlers.Add("GET", "/", [](const ServerRequest&) { return ServerReply{.Body = "fine"}; });
    server.Start();
    int port = server.Port();
    server.Stop();
    // Nobody listens between Stop and Start, so this call has to fail.
    auto request = HttpRequest::Send({.Url = server.Url()});
    EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); }));
    EXPECT_FALSE(request->IsSuccess());

    server.Start();
    // No port was asked for, so the first Start chose one. The second has to take the same, or
    // addresses handed out before would lead nowhere.
    EXPECT_EQ(server.Port(), port);
    request = HttpRequest::Send({.Url = server.Url()});
    EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); }));
    EXPECT_TRUE(request->IsSuccess());
}

TEST(HttpServer, TakesNoPortOfAnother) {
    HttpServer first;
    first.Start();
    // The port is in use, so Start must throw, and neither share it nor move to another.
    HttpServer second({.Port = first.Port()});
    EXPECT_ANY_THROW(second.Start());
}

// Opens a WebSocket by hand, and reads the answer.
int OpenSocket(int port) {
    int stranger = Loopback::Connect(port);
    const std::string opening =
        "GET /socket.io/?EIO=3 HTTP/1.1\r\nhost: localhost\r\nupgrade: websocket\r\nconnection: upgrade\r\n"
        "sec-websocket-version: 13\r\nsec-websocket-key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n";
    EXPECT_EQ(write(stranger, opening.data(), opening.size()), std::ssize(opening));
    char answer[4096];
    // Waits for the server's answer, so this socket is known there before the caller opens the
    // next one. The caller has to close what is returned.
    EXPECT_GT(read(stranger, answer, sizeof answer), 0);
    return stranger;
}

TEST(HttpServer, SilentSocketsMakeRoom) {
    TestClient client;
    std::vector<int> gone;
    // The fourth socket is one too many and pushes out the first; the question below then pushes
    // out the second. That gives {1, 2}, counted from 1 in the order of opening.
    HttpServer server({.MostConnections = 3});
    server.Handlers.Add("GET", "/", [](const ServerRequest&) { return ServerReply{.Body = "fine"}; });
    SocketIoServer sockets(server);
    sockets.OnDisconnect = [&](int socket) { gone.push_back(socket); };
    server.Start();

    std::vector<int> strangers;
    for (int i = 0; i < 4; i++)
        strangers.push_back(OpenSocket(server.Port()));
    EXPECT_EQ(RawServer::Ask(server.Port(), "GET / HTTP/1.0\r\n\r\n").substr(0, 13), "HTTP/1.1 200 ");
    // For the fourth of them, and for the question.
    server.Run([&] { EXPECT_EQ(gone, (std::vector{1, 2})); });
    // Those that the server has dropped are closed as well, as the descriptors on this side still
    // belong to the test.
    for (int stranger : strangers)
        close(stranger);
}

// The answer to the first message fails when the second is already there.
TEST(HttpServer, NothingIsHeardOfASocketThatHasClosed) {
    // Writes one story of all events: "+" for opened, the text of each message, "-" for closed.
    // "+a-" thus means that "b" was not handed on, although it had arrived.
    struct Echo : SocketHandler {
        void Opened(ServerSocket&) override { Story += "+"; }
        void Received(ServerSocket& socket, const std::string& text) override {
            Story += text;
            socket.Send(text);
        }
        void Closed(ServerSocket&) override { Story += "-"; }
        std::string Story;
    } echo;
    TestClient client;
    HttpServer server;
    server.AddSockets("/", echo);
    server.Start();

    int stranger = OpenSocket(server.Port());
    // Done inside Run, so that both messages and the end of the connection are there before the
    // server turns to the first. The length of 14 is given because the frames contain zero bytes.
    server.Run([&] {
        // The texts "a" and "b", as frames.
        const std::string messages("\x81\x81\0\0\0\0a\x81\x81\0\0\0\0b", 14);
        EXPECT_EQ(write(stranger, messages.data(), messages.size()), std::ssize(messages));
        // With a linger time of 0, close resets the connection instead of ending it in order.
        // Sending the echo of "a" then fails.
        linger reset{.l_onoff = 1, .l_linger = 0};
        setsockopt(stranger, SOL_SOCKET, SO_LINGER, &reset, sizeof reset);
        close(stranger);
    });
    EXPECT_TRUE(client.RunUntil([&] {
        bool hasClosed = false;
        server.Run([&] { hasClosed = echo.Story.find('-') != std::string::npos; });
        return hasClosed;
    }));
    // After Stop no handler runs any more, so the story can be read directly.
    server.Stop();
    EXPECT_EQ(echo.Story, "+a-");
}

}  // namespace
