/*
 * Tests the door of the match server: who is let in, who is turned away and when a line is closed.
 * The fixture stops MonotonicClock, so a deadline passes just when a test advances the clock.
 * Players come in three ways: Join starts a whole client, LogIn writes a proper login block on a
 * bare socket, and Say writes any text in place of one. The server works at the same time as the
 * test, so the tests wait for its log lines or for the closing of a socket before they go on.
 */
#include <netinet/in.h>

#include "match/protocol/PlayerService.pb.h"
#include "tests/match/protocol/MatchDoor.h"

namespace {

using namespace std::chrono_literals;

const std::string OtherKey = "11111111-0000-4000-8000-0123456789ab";

class Listener : public MatchDoor {
protected:
    // Else whoever is let in by mistake would be sent away soon, too, for being late.
    Listener() { MonotonicClock::StandStillForTest(); }

    // Why the player was turned away.
    CcgRpc::RejectReason ReasonFor(TcpNetworkClient& player) {
        PlayerInbox inbox;
        // The result is ignored, since the inbox tells the same: if nothing came in time, it is
        // empty and the answer is REJECT_NONE.
        Eventually([&] {
            player.ExtractMessagesFromNetworkStream(inbox);
            return !inbox.InitMessages.empty();
        });
        return inbox.InitMessages.empty() ? CcgRpc::REJECT_NONE : inbox.InitMessages[0]->reject_reason();
    }
    // Without a thread, so that logins come in the order of the calls.
    Socket LogIn(const std::string& userName, const std::string& secretKey = SecretKey) {
        Socket client = Socket::Connect("127.0.0.1", Server.Port());
        client.Write(WriteLoginBlock({secretKey, userName}));
        return client;
    }
    // Sends a text in place of a login, filled up with zeros.
    Socket Say(const std::string& text, size_t size = 256) {
        Socket client = Socket::Connect("127.0.0.1", Server.Port());
        std::vector<uint8_t> block(text.begin(), text.end());
        // Fills up a short text and cuts a long one. A text of exactly 256 characters leaves no
        // zero behind it.
        block.resize(size);
        client.Write(block);
        return client;
    }
    bool IsClosed(const Socket& socket) {
        return Eventually([&] { return socket.HasOtherEndLeft(); });
    }
};

TEST_F(Listener, RefusesWhoIsNotClaimedInTime) {
    auto late = Join("Ann");
    // The login has to be accepted before the clock leaps. Otherwise its waiting time would begin
    // after the leap and not run out.
    ASSERT_TRUE(HasLogged("Connection accepted"));
    MonotonicClock::AdvanceForTest(11s);
    EXPECT_EQ(ReasonFor(late), CcgRpc::REJECT_TIMEOUT);
    EXPECT_TRUE(HasLogged("Rejecting user Ann: REJECT_TIMEOUT "));
    EXPECT_FALSE(Server.AcquireRequestedConnection(SecretKey));
    // The line stays open for a while after the rejection, so that the player can still read the
    // reason.
    MonotonicClock::AdvanceForTest(6s);
    EXPECT_TRUE(Eventually([&] { return !late.IsConnected(); }));
}

TEST_F(Listener, TurnsAwayWhoIsNotWanted) {
    auto kicked = Join("Ann");
    PlayerInbox inbox;
    // Join may return before the server has accepted the login, so turning away is repeated until
    // it takes effect.
    EXPECT_TRUE(Eventually([&] {
        Server.TurnAway(SecretKey);
        kicked.ExtractMessagesFromNetworkStream(inbox);
        return !inbox.InitMessages.empty();
    }));
    EXPECT_EQ(inbox.InitMessages.at(0)->reject_reason(), CcgRpc::REJECT_KICKED);
}

TEST_F(Listener, GivesTheNewestLoginOfAKeyAndClosesTheOthers) {
    Socket first = LogIn("Ann"), second = LogIn("Ann again"), last = LogIn("Bob", OtherKey);
    // Bob came last. Once he can be claimed, both logins of Ann have been seen, and the next claim
    // can't get the older one.
    EXPECT_EQ(Claim(OtherKey)->UserName, "Bob");
    EXPECT_EQ(Claim()->UserName, "Ann again");
    EXPECT_FALSE(Server.AcquireRequestedConnection(SecretKey));
    EXPECT_TRUE(IsClosed(first));
}

TEST_F(Listener, LetsAPlayerPastIdleSockets) {
    // Keeps the sockets open; as temporaries they would close at once and take no room.
    std::vector<Socket> idle;
    // More than there is room for.
    for (int i = 0; i < 300; i++)
        idle.push_back(Socket::Connect("127.0.0.1", Server.Port()));
    auto player = Join("Ann");
    EXPECT_TRUE(Claim());
}

TEST(Socket, GivesUpOnAnAddressThatIsSilent) {
    // Once its queue is full, a door that nobody opens doesn't answer.
    const int door = socket(AF_INET, SOCK_STREAM, 0);
    const Socket owner(door);
    // Port 0 lets the system choose a free port, which getsockname reads back below.
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof(address);
    ASSERT_EQ(bind(door, reinterpret_cast<sockaddr*>(&address), size), 0);
    listen(door, 0);
    getsockname(door, reinterpret_cast<sockaddr*>(&address), &size);
    // Takes the single place that a queue of length 0 still has on Linux. It must stay open during
    // the next attempt.
    const Socket queued = Socket::Connect("127.0.0.1", ntohs(address.sin_port));
    const auto start = std::chrono::steady_clock::now();
    EXPECT_THROW(Socket::Connect("127.0.0.1", ntohs(address.sin_port), 50ms), SocketError);
    // Far more than the 50 ms asked for, for slow machines, but far less than the system's own
    // patience with a silent address.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 10s);
}

TEST_F(Listener, HangsUpOnWhatIsNoLogin) {
    auto login = [](const std::string& key) { return R"({"secretKey":")" + key + R"(","userName":"Ann"})"; };
    const std::pair<const char*, std::string> cases[] = {
        {"no JSON", "no login"},
        {"nothing", ""},
        {"no key", "{}"},
        {"JSON without end", std::string(256, '[')},
        {"an empty key", login("")},
        {"a digit too many", login(SecretKey + "0")},
        {"as long as a key, but none", login(SecretKey.substr(1) + "x")},
        {"a digit too many after two keys", login(SecretKey + OtherKey + "0")},
        {"a digit too few in the second key", login(SecretKey + OtherKey.substr(1))},
    };
    // The socket from Say lives until the whole expression is done, so it is the server that
    // closes the line and not the test.
    for (const auto& [name, text] : cases)
        EXPECT_TRUE(IsClosed(Say(text))) << name;
    EXPECT_TRUE(HasLogged("Connection rejected, invalid secret key"));

    // A spectator's key may be two in one.
    auto spectator = Say(login(SecretKey + OtherKey));
    EXPECT_TRUE(Claim(SecretKey + OtherKey));
    // What stands behind a login is no part of it.
    auto talkative = Say(login(SecretKey) + "and more");
    EXPECT_TRUE(Claim());
}

TEST_F(Listener, HangsUpOnHalfALogin) {
    // The result is dropped, so the socket closes right after 200 of the 256 bytes.
    Say("", 200);
    EXPECT_TRUE(HasLogged("Connection rejected, socket closed"));

    auto slow = Say("", 200);
    // Real time passes here, but the server's clock stands still, so half a login is no reason to
    // hang up yet.
    std::this_thread::sleep_for(10ms);
    EXPECT_FALSE(slow.HasOtherEndLeft());
    // On a busy machine the server takes the line only now, and its patience begins then.
    EXPECT_TRUE(Eventually([&] {
        MonotonicClock::AdvanceForTest(11s);
        return slow.HasOtherEndLeft();
    }));
    EXPECT_TRUE(HasLogged("Connection rejected, timeout on secret key"));
}

TEST_F(Listener, HangsUpOnEverybodyWhenItStops) {
    auto waiting = Join("Ann");
    ASSERT_TRUE(HasLogged("Connection accepted"));
    // Connected, but without a login, so that Stop meets a line in each of the two states.
    Socket coming = Socket::Connect("127.0.0.1", Server.Port());
    Server.Stop();
    EXPECT_TRUE(Eventually([&] { return !waiting.IsConnected(); }));
    EXPECT_TRUE(IsClosed(coming));
}

}  // namespace
