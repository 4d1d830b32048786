/*
 * Tests the server's seat for one player against a real connection. Join lets a player log in,
 * Claim takes the accepted connection from the server, and Attach moves it into the seat; from
 * then on the player's messages reach the seat's queues when the test calls
 * ExtractMessagesFromNetworkStream. Since the bytes travel in the background, the tests poll with
 * Eventually instead of expecting an answer at once. Timeouts are reached by advancing
 * MonotonicClock, not by waiting.
 */
#include "match/protocol/PlayerServiceClient.h"

#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"
#include "tests/match/protocol/MatchDoor.h"

namespace {

using namespace std::chrono_literals;
using Status = PlayerServiceClient::ConnectionStatus;

constexpr bool WithHeartbeats = true, WithoutHeartbeats = false;

class EndPoint : public MatchDoor {
protected:
    PlayerServiceClient MakeSeat(bool allowTP = false) {
        return PlayerServiceClient(
            {.IsHuman = true, .PlayerUid = 1, .Key = Key, .SecretKey = SecretKey, .AllowTP = allowTP});
    }
    // Needs a player who has joined with the seat's key. A failed ASSERT leaves just this
    // function, and the test goes on with an unattached seat.
    void Attach(PlayerServiceClient& seat, bool useHeartbeats = WithoutHeartbeats) {
        auto connection = Claim(seat.GetSecretKey());
        ASSERT_TRUE(connection);
        ASSERT_TRUE(seat.SetConnection(std::move(connection->Client), connection->UserName, useHeartbeats));
    }
};

TEST_F(EndPoint, FollowsItsPlayerFromConnectionToConnection) {
    // A seat that isn't for a human counts as connected without any connection.
    EXPECT_EQ(PlayerServiceClient({.IsHuman = false}).GetConnectionStatus(), Status::Connected);
    auto seat = MakeSeat();
    EXPECT_EQ(seat.GetConnectionStatus(), Status::NeverConnected);
    // An empty connection is refused and leaves the seat as it was, so the first real one still
    // finds it unattached.
    EXPECT_FALSE(seat.SetConnection({}, "Ann", WithoutHeartbeats));
    EXPECT_FALSE(seat.SendHistoryQueueMessage(std::make_shared<CcgRpc::HistoryQueue>()));
    // Whoever never came cannot be lost.
    EXPECT_TRUE(seat.DectectConnectionLoss(WithHeartbeats));

    // The second round uses the same seat, which is lost and reported by then. A new connection
    // has to clear both.
    for (int round = 0; round < 2; ++round) {
        auto player = Join("Ann");
        Attach(seat);
        EXPECT_EQ(seat.GetUserName(), "Ann");
        EXPECT_EQ(seat.GetConnectionStatus(), Status::Connected);
        EXPECT_FALSE(seat.IsDisconnectReported());
        EXPECT_TRUE(seat.SendInitClientMessage(CcgRpc::InitClient()));
        PlayerInbox inbox;
        EXPECT_TRUE(Eventually([&] {
            player.ExtractMessagesFromNetworkStream(inbox);
            return !inbox.InitMessages.empty();
        }));

        player.Stop();
        // The method returns true while the line holds and false once it is lost, hence the
        // negation. It is called again and again because the end of the line takes a moment to
        // arrive.
        EXPECT_TRUE(Eventually([&] { return !seat.DectectConnectionLoss(WithoutHeartbeats); }));
        EXPECT_EQ(seat.GetConnectionStatus(), Status::Lost);
        EXPECT_FALSE(seat.IsTrueNetworkConnection());
        seat.SetDisconnectReported(true);
        MonotonicClock::AdvanceForTest(std::chrono::seconds(5));
        // The tolerance of one second is for the real time that passes between the loss and this
        // call.
        EXPECT_NEAR(seat.CalculateTimeSinceDisconnect().TotalSeconds(), 5, 1);
    }
}

TEST_F(EndPoint, HandsOutWhatThePlayerSends) {
    for (bool allowTP : {false, true}) {
        auto player = Join("Ann");
        auto seat = MakeSeat(allowTP);
        Attach(seat);
        ASSERT_TRUE(Eventually([&] { return player.IsConnected(); }));
        CcgRpc::Decision decision;
        // Two decisions with different numbers, so that the order of the queue can be seen below.
        for (int uid : {1, 2}) {
            decision.set_command_uid(uid);
            player.WriteMessage(MatchMessageType::Decision, decision);
        }
        player.WriteMessage(MatchMessageType::CheatRequest, CcgCheat::CheatRequest());
        player.WriteMessage(MatchMessageType::InputVisualization, CcgRpc::InputVisualization());
        // Written last on purpose: the line keeps the order, so once the interrupt is out,
        // whatever was sent before it has arrived as well.
        player.WriteMessage(MatchMessageType::Interrupt, CcgRpc::Interrupt());
        std::shared_ptr<CcgRpc::Interrupt> last;
        ASSERT_TRUE(Eventually([&] {
            seat.ExtractMessagesFromNetworkStream();
            return (last = seat.PopNextInterrupt()) != nullptr;
        }));

        EXPECT_EQ(seat.PopNextDecision()->command_uid(), 1);
        EXPECT_EQ(seat.PopNextDecision()->command_uid(), 2);
        EXPECT_EQ(seat.PopNextDecision(), nullptr);
        // Without AllowTP the cheat was sent all the same, but the seat doesn't hand it out.
        EXPECT_EQ(seat.PopNextCheatRequest() != nullptr, allowTP);
        // Joins those that are there, and hands out each once.
        Inbox<CcgRpc::InputVisualization> inputs(1);
        seat.AcquireInputVisualizationList(inputs);
        seat.AcquireInputVisualizationList(inputs);
        // One empty entry from the start, one from the first call and none from the second make
        // two.
        EXPECT_EQ(inputs.size(), 2u);
    }
}

TEST_F(EndPoint, TakesAFloodInSmallParts) {
    auto player = Join("Ann");
    auto seat = MakeSeat();
    Attach(seat);
    ASSERT_TRUE(Eventually([&] { return player.IsConnected(); }));
    CcgRpc::Interrupt large;
    // 60 << 10 is 61440 bytes, so the 50 messages come to about 3 MB.
    large.set_kick_reason(std::string(60 << 10, 'x'));
    constexpr int Sent = 50, MostAtOnce = 2, MostWaiting = 6;
    for (int i = 0; i < Sent; i++)
        ASSERT_TRUE(player.WriteMessage(MatchMessageType::Interrupt, large));
    auto take = [&] {
        int count = 0;
        while (seat.PopNextInterrupt())
            count++;
        return count;
    };
    int taken = 0;
    // Each round reads once and empties the queue, so the count is what a single call let in. With
    // two at most, this stops at 25 or 26.
    EXPECT_TRUE(Eventually([&] {
        seat.ExtractMessagesFromNetworkStream();
        const int count = take();
        EXPECT_LE(count, MostAtOnce);
        return (taken += count) >= Sent / 2;
    }));
    // Nobody takes them meanwhile.
    for (int i = 0; i < 100; i++) {
        seat.ExtractMessagesFromNetworkStream();
        std::this_thread::sleep_for(1ms);
    }
    // About half of the messages were still to come during the 100 calls. The seat may hold no
    // more than six of them; the rest has to wait in the line.
    const int waiting = take();
    EXPECT_LE(waiting, MostWaiting);
    EXPECT_TRUE(Eventually([&] {
        seat.ExtractMessagesFromNetworkStream();
        // The sum must be met exactly: a lost message keeps it below 50 and a doubled one carries
        // it past, and either way the wait runs out.
        return (taken += take()) + waiting == Sent;
    }));
}

TEST_F(EndPoint, KeepsTheConnectionWarm) {
    auto player = Join("Ann");
    auto seat = MakeSeat();
    Attach(seat, WithHeartbeats);
    EXPECT_FALSE(seat.ShouldCheckForReconnect());
    // The time between two checks is over after 16 seconds; the reset below starts it anew.
    MonotonicClock::AdvanceForTest(16s);
    EXPECT_TRUE(seat.ShouldCheckForReconnect());
    seat.ResetReconnectTimer();
    EXPECT_FALSE(seat.ShouldCheckForReconnect());

    EXPECT_TRUE(seat.DectectConnectionLoss(WithHeartbeats));
    std::optional<ReceivedMessage> message;
    // The test sends nothing through the seat itself, so the first message to arrive has to be the
    // heartbeat.
    EXPECT_TRUE(Eventually([&] { return (message = player.GetNextMessage()).has_value(); }));
    EXPECT_EQ(message->Type, MatchMessageType::Heartbeat);
}

TEST_F(EndPoint, KeepsAPlayerWhoOnlyListens) {
    auto player = Join("Ann");
    auto seat = MakeSeat();
    Attach(seat, WithHeartbeats);
    ASSERT_TRUE(Eventually([&] { return player.IsConnected(); }));
    // Five times 15 seconds make 75 in which the test writes nothing for the player. Each
    // heartbeat is read before the next leap of the clock.
    for (int heard = 0; heard < 5; heard++) {
        MonotonicClock::AdvanceForTest(15s);
        EXPECT_TRUE(seat.DectectConnectionLoss(WithHeartbeats));
        ASSERT_TRUE(Eventually([&] { return player.GetNextMessage().has_value(); }));
    }
    EXPECT_TRUE(player.IsConnected());
}

}  // namespace
