/*
 * Tests the socket client against a real SocketIoServer in two settings of its revisions, and
 * against servers that only say fixed texts, to try silence, farewells and nonsense. Listener and
 * the fixture write events into strings, one for the client's side and one for the server's. The
 * tests move time on with Run and RunUntil and compare these strings, so the order and number of
 * events count as well.
 */
#include "engine/net/SocketIoClient.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "engine/net/SocketIoPacket.h"
#include "engine/net/server/SocketIoServer.h"
#include "tests/engine/net/RawServer.h"
#include "tests/support/engine/TestClient.h"

namespace {

using Revisions = SocketIoServer::Revisions;

// Notes what a connection tells.
struct Listener {
    // The handlers keep a pointer to this Listener, so it must stay where it was made.
    explicit Listener(std::string_view url) : Socket(SocketIoClient::Open(url)) {
        Socket->OnConnect.Add([this] { Story += "connected "; });
        Socket->OnDisconnect.Add([this] { Story += "disconnected "; });
        Socket->OnError.Add([this](const std::string&) { Errors++; });
        Socket->On("push").Add([this](const SocketIoClient::Text& type, const SocketIoClient::Text& payload) {
            // A missing text is noted as "none", and a space ends the entry, so a test can wait
            // for a complete one with ends_with.
            Story += type.value_or("none") + "=" + payload.value_or("none") + " ";
        });
    }

    Ptr<SocketIoClient> Socket;
    std::string Story;
    int Errors = 0;
};

class SocketIoTest : public testing::TestWithParam<Revisions> {
protected:
    // The handlers are set before the server starts, so that even the first connection is noted.
    SocketIoTest() {
        pushes.OnConnect = [this](int number) { story += "+" + std::to_string(number) + " "; };
        pushes.OnDisconnect = [this](int number) { story += "-" + std::to_string(number) + " "; };
        pushes.OnEvent = [this](int number, const std::string& event, const std::string& text) {
            story += event + ":" + text + " ";
            // The answer goes only to the sender, whose Listener then notes "echo=" and the text.
            pushes.Emit(number, "push", {"echo", text});
        };
        server.Start();
    }
    // The server's handlers write story, so it is read inside server.Run and not from the waiting
    // test itself.
    bool HasTold(const std::string& text) {
        return client.RunUntil([&] {
            bool has = false;
            server.Run([&] { has = story.find(text) != std::string::npos; });
            return has;
        });
    }

    TestClient client;
    // Declared before the server and pushes, and so destroyed after them, since their handlers
    // write into it.
    std::string story;
    HttpServer server;
    SocketIoServer pushes{server, GetParam()};
};
INSTANTIATE_TEST_SUITE_P(, SocketIoTest, testing::Values(Revisions::Both, Revisions::Only3));

TEST_P(SocketIoTest, TalksAndComesBackAfterALoss) {
    Listener listener(server.Url());
    EXPECT_FALSE(listener.Socket->Emit("message", "early"));
    EXPECT_TRUE(client.RunUntil([&] { return listener.Socket->IsConnected(); }));
    // The text is JSON itself, with an escaped quote and a letter outside ASCII, and must come
    // back unchanged from inside the JSON of the packet.
    EXPECT_TRUE(listener.Socket->Emit("message", "{\"auth\":\"ü\\\"\"}"));
    EXPECT_TRUE(client.RunUntil([&] { return listener.Story.ends_with("\"} "); }));
    EXPECT_EQ(listener.Story, "connected echo={\"auth\":\"ü\\\"\"} ");

    server.Stop();
    EXPECT_TRUE(client.RunUntil([&] { return !listener.Socket->IsConnected(); }));
    listener.Story.clear();
    constexpr double LongestPause = 30;
    // The clock jumps as far as the longest pause between two attempts, so one more attempt is due
    // in each round and fails with one more error. The loss itself counts as a disconnect and not
    // as an error, so the count begins at 1.
    for (int attempt = 1; attempt < 4; attempt++) {
        client.SetClocksForward(LongestPause);
        EXPECT_TRUE(client.RunUntil([&] { return listener.Errors == attempt; }));
    }
    server.Start();
    client.SetClocksForward(LongestPause);
    EXPECT_TRUE(client.RunUntil([&] { return listener.Socket->IsConnected(); }));
    server.Run([this] { pushes.EmitToAll("push", {"again"}); });
    // The story was emptied after the loss, so "connected" can only stem from the new connection.
    // The event has no payload, hence "none".
    EXPECT_TRUE(client.RunUntil([&] { return listener.Story == "connected again=none "; })) << listener.Story;

    listener.Socket->Close();
    // The server numbers its connections: the one before the loss was 1, this one is 2.
    EXPECT_TRUE(HasTold("-2"));
    // Twice the longest pause: after Close the client must neither connect again nor tell of a
    // disconnect.
    client.Run(60);
    EXPECT_EQ(listener.Story, "connected again=none ");
    EXPECT_EQ(story.substr(0, 3), "+1 ");
}

// The last words of a client.
constexpr const char* Farewell = "41";

// Says the same to every client and keeps what they say.
class ScriptedServer : public SocketHandler {
public:
    explicit ScriptedServer(std::vector<std::string> texts) : _texts(std::move(texts)) {
        Server.AddSockets("/", *this);
        Server.Start();
    }
    // Server is declared before the vectors and would be destroyed after them, so it is stopped
    // here, while its handlers can still use them.
    ~ScriptedServer() override { Server.Stop(); }
    bool HasHeard(const std::string& text) {
        bool has = false;
        Server.Run([&] { has = std::find(_heard.begin(), _heard.end(), text) != _heard.end(); });
        return has;
    }

    HttpServer Server;

private:
    void Opened(ServerSocket& socket) override {
        // All texts go out at once, without waiting for an answer, so the client may get packets
        // before it is ready for them.
        for (const std::string& text : _texts)
            socket.Send(text);
    }
    void Received(ServerSocket& socket, const std::string& text) override {
        _heard.push_back(text);
        // Asking for the end twice, or talking on, must not matter.
        if (text == Farewell) {
            socket.Close();
            socket.Close();
            socket.Send("late");
        }
    }
    void Closed(ServerSocket&) override {}

    const std::vector<std::string> _texts;
    std::vector<std::string> _heard;
};

// The times are milliseconds: 3 seconds between two pings and 2 more for the answer, so a
// connection counts as lost after 5 seconds of silence.
constexpr const char* Opening = R"(0{"sid":"1","upgrades":[],"pingInterval":3000,"pingTimeout":2000})";

TEST(SocketIoClient, SilenceMeansLoss) {
    TestClient client;
    // Servers of the newer revision ask with "2" and hear "3"; those of the older one are asked.
    struct {
        const char* Connected;
        const char* Heard;
    } cases[] = {{R"(40{"sid":"1"})", "3"}, {"40", "2"}};
    for (auto& [connected, heard] : cases) {
        ScriptedServer server({Opening, connected, "2"});
        Listener listener(server.Server.Url());
        EXPECT_TRUE(client.RunUntil([&] { return listener.Socket->IsConnected(); }));
        // Four seconds are within the 5 that are allowed. The 6 that follow go beyond them, as the
        // server says nothing after its first texts.
        client.Run(4);
        EXPECT_TRUE(listener.Socket->IsConnected());
        EXPECT_TRUE(client.RunUntil([&] { return server.HasHeard(heard); }));
        client.Run(6);
        // Only the beginning is compared, because by now the client may have connected again.
        EXPECT_TRUE(listener.Story.starts_with("connected disconnected ")) << listener.Story;
    }
}

TEST(SocketIoClient, SilenceFromTheStartIsAnError) {
    TestClient client;
    RawServer silent("", RawServer::Then::BeSilent);
    Listener listener(silent.Url());
    // It has 20 seconds to begin.
    client.Run(21);
    EXPECT_EQ(listener.Errors, 1);
}

TEST(SocketIoClient, TellsTheServerBeforeItCloses) {
    TestClient client;
    // The first is how the newer revision confirms a connection, the second how the older one
    // does.
    for (const char* connected : {R"(40{"sid":"1"})", "40"}) {
        ScriptedServer server({Opening, connected});
        Listener listener(server.Server.Url());
        EXPECT_TRUE(client.RunUntil([&] { return listener.Socket->IsConnected(); }));
        listener.Socket->Close();
        EXPECT_TRUE(client.RunUntil([&] { return server.HasHeard(Farewell); }));
    }
}

TEST(SocketIoClient, NonsenseHarmsNothing) {
    TestClient client;
    // The first "40" comes before any "0" and doesn't connect yet, so "early" must not be told;
    // the later "40" connects, and once only. The many brackets would exhaust the stack of a
    // parser that goes down without a limit. In the packet before the last, half a surrogate pair
    // becomes U+FFFD, and a list in place of a text counts as missing. The last packet shows that
    // the connection has survived it all.
    ScriptedServer server({"", "40", "0", "0{", "42[\"push\",\"early\"]", "4", "40", "42", "42[", "42{}", "42[1]",
                           "40/x", "42/x,9", "44", "9", "\xC3\xA4", "42" + std::string(100'000, '['),
                           R"(42["push","\ud800",[]])", R"(42["push","good","end"])"});
    Listener listener(server.Server.Url() + "/other?x=1");
    EXPECT_TRUE(client.RunUntil([&] { return listener.Story.ends_with("good=end "); })) << listener.Story;
    EXPECT_EQ(listener.Story, "connected \xEF\xBF\xBD=none good=end ");

    // An upgrade without the headers of a WebSocket handshake, a plain reply without an upgrade,
    // and something that isn't HTTP.
    for (const char* answer :
         {"HTTP/1.1 101 Switching Protocols\r\n\r\n\x81\xFF", "HTTP/1.1 200 OK\r\n\r\n", "<html>"}) {
        RawServer broken(answer);
        Listener refused(broken.Url());
        // Waiting for a second error shows that the client tries again after such an answer.
        EXPECT_TRUE(client.RunUntil([&] { return refused.Errors > 1; })) << answer;
        EXPECT_EQ(refused.Story, "");
    }
}

// As servers of both revisions have sent them.
TEST(SocketIoPacket, ReadsWhatServersSend) {
    using Kind = SocketIoPacket::Kind;
    // The first digit is the kind of packet, and after a 4 a second digit tells the kind of
    // message. A room up to its comma and a receipt number are skipped: "4212[" is 4, 2 and
    // receipt 12, then the content. Without content, or for a kind that isn't handled, Content
    // writes "null".
    struct {
        const char* Text;
        Kind What;
        const char* Content;
    } cases[] = {
        {R"(0{"sid":"zard","upgrades":[],"pingInterval":700,"pingTimeout":500})", Kind::Open,
         R"({"sid":"zard","upgrades":[],"pingInterval":700,"pingTimeout":500})"},
        {"1", Kind::Close, "null"},
        {"2", Kind::Ping, "null"},
        {"3", Kind::Pong, "null"},
        {"3probe", Kind::Pong, "null"},
        {"6", Kind::Other, "null"},
        {"40", Kind::Connect, "null"},
        {R"(40{"sid":"HCwT0Q5U"})", Kind::Connect, R"({"sid":"HCwT0Q5U"})"},
        {"41", Kind::Disconnect, "null"},
        {R"(42["push","type","payload"])", Kind::Event, R"(["push","type","payload"])"},
        {R"(4212["push","with receipt",{"a":1}])", Kind::Event, R"(["push","with receipt",{"a":1}])"},
        {R"(42/room,7["push"])", Kind::Event, R"(["push"])"},
        {R"(44"not welcome")", Kind::Error, R"("not welcome")"},
        {R"(44{"message":"not welcome"})", Kind::Error, R"({"message":"not welcome"})"},
        {R"(451-["bytes",{"_placeholder":true,"num":0}])", Kind::Other, "null"},
    };
    for (auto& [text, what, content] : cases) {
        SocketIoPacket packet = SocketIoPacket::Read(text);
        EXPECT_EQ(packet.What, what) << text;
        EXPECT_EQ(packet.Content.Write(), content) << text;
    }
    // The argument is a text that happens to hold JSON, so it is sent as a string with escaped
    // quotes and not as an object.
    EXPECT_EQ(SocketIoPacket::MakeEvent("message", {R"({"auth":"1"})"}).Write(), R"(42["message","{\"auth\":\"1\"}"])");
}

}  // namespace
