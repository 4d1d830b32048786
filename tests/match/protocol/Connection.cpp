/*
 * Drives both ends of a match connection over loopback. Join opens the player's end, Claim waits
 * for the server to hand over the matching host's end, and the test wraps that in a second
 * TcpNetworkClient with the same key. Messages arrive in the background, so results are polled
 * with Eventually while ExtractMessagesFromNetworkStream moves what has come into an inbox. Some
 * tests put a raw socket at one end to control the exact bytes, and the last one runs the player
 * in a process of its own so that it can be killed.
 */
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>
#include <random>

#include "match/protocol/CheatService.pb.h"
#include "match/protocol/LoginData.h"
#include "match/protocol/PlayerService.pb.h"
#include "tests/match/protocol/MatchDoor.h"

namespace {

using namespace std::chrono_literals;

// The asset hash serves as a serial number by which a test recognises a queue after its trip.
CcgRpc::HistoryQueue History(int assetHash) {
    CcgRpc::HistoryQueue queue;
    queue.add_queue()->set_asset_hash(assetHash);
    return queue;
}

class Connection : public MatchDoor {
protected:
    // The history that has arrived, by its asset hashes.
    std::vector<int> DrainHistory(TcpNetworkClient& player) {
        // The inbox is new on each call while _history stays, so repeated polling adds a queue
        // once and the result grows in order of arrival. A queue without items would break the
        // read of queue(0).
        PlayerInbox inbox;
        player.ExtractMessagesFromNetworkStream(inbox);
        for (const auto& queue : inbox.HistoryMessages)
            _history.push_back(queue->queue(0).asset_hash());
        return _history;
    }

private:
    std::vector<int> _history;
};

TEST_F(Connection, CarriesMessagesBothWaysInOrder) {
    auto player = Join("Ann");
    // The connection opens in the background, so right after Join either state may be true.
    EXPECT_TRUE(player.IsConnecting() || player.IsConnected());
    auto seat = Claim();
    ASSERT_TRUE(seat);
    EXPECT_EQ(seat->UserName, "Ann");
    // The claimed client is moved out of the seat, so seat->Client must not be used after this.
    TcpNetworkClient host(std::move(seat->Client), Key);
    ASSERT_TRUE(Eventually([&] { return player.IsConnected(); }));

    std::vector<int> sent;
    for (int i = 0; i < 500; ++i) {
        sent.push_back(i);
        ASSERT_TRUE(host.WriteMessage(MatchMessageType::HistoryQueue, History(i)));
    }
    // Comparing the whole vector checks order as well as completeness: a lost, doubled or swapped
    // message among the 500 keeps it from ever matching.
    EXPECT_TRUE(Eventually([&] { return DrainHistory(player) == sent; }));

    CcgRpc::Decision decision;
    decision.set_command_uid(7);
    // The heartbeat goes first to show that a message of another type ahead of the decision does
    // not disturb it.
    ASSERT_TRUE(player.WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat()));
    ASSERT_TRUE(player.WriteMessage(MatchMessageType::Decision, decision));
    HostInbox inbox;
    EXPECT_TRUE(Eventually([&] {
        host.ExtractMessagesFromNetworkStream(inbox);
        return !inbox.Decisions.empty();
    }));
    EXPECT_EQ(inbox.Decisions[0]->command_uid(), 7);
}

TEST_F(Connection, ReportsMessagesThatItDoesNotExpect) {
    auto player = Join("Ann");
    TcpNetworkClient host(std::move(Claim()->Client), Key);
    // A decision, type 20, is meant for the host, and 99 is no known type. The history sent after
    // them must still arrive, which shows that the player skips both and stays connected.
    host.WriteMessage(MatchMessageType::Decision, CcgRpc::Decision());
    host.WriteMessage(static_cast<MatchMessageType>(99), CcgRpc::Heartbeat());
    host.WriteMessage(MatchMessageType::HistoryQueue, History(1));
    EXPECT_TRUE(Eventually([&] { return DrainHistory(player) == std::vector{1}; }));
    EXPECT_TRUE(HasLogged("Received unexpected 20"));
    EXPECT_TRUE(HasLogged("Received an unknown message type: 99"));
    EXPECT_TRUE(player.IsConnected());
}

TEST_F(Connection, EndsWithAnotherKey) {
    auto player = Join("Ann");
    // The two ends now hold different keys, so the player cannot open the host's first frame. It
    // drops the connection without delivering anything, and the host then notices that its peer
    // has gone.
    TcpNetworkClient host(std::move(Claim()->Client), ZAVOEncryption::GenerateKey());
    host.WriteMessage(MatchMessageType::HistoryQueue, History(1));
    EXPECT_TRUE(Eventually([&] { return !player.IsConnected() && !player.IsConnecting(); }));
    EXPECT_TRUE(DrainHistory(player).empty());
    EXPECT_FALSE(player.WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat()));
    EXPECT_TRUE(Eventually([&] { return !host.IsConnected(); }));
}

TEST_F(Connection, GivesUpWhenHistoryIsLost) {
    // A hanger's title reads as the bytes of a history item: one that breaks off, and one with a million empty cards.
    CcgRpc::Hanger halfAnItem, largeItem;
    halfAnItem.set_title_loc_key("\x08");
    // The length is given because the piece contains a zero byte, at which an append of a plain C
    // string would stop. The title grows to two million bytes, well below the 16 MiB that a client
    // accepts in one frame, so the size of the frame is no reason to refuse it.
    for (int i = 0; i < 1'000'000; ++i)
        largeItem.mutable_title_loc_key()->append("\x62\0", 2);
    CcgRpc::HistoryQueue deepItem;
    auto* card = deepItem.add_queue()->add_affected_cards_array();
    // Protocol Buffers writes a message of this depth but by default stops parsing at 100 nested
    // levels, so 200 cards within each other fail on the player's side.
    for (int i = 0; i < 200; ++i)
        card = card->add_componentcards();

    for (const google::protobuf::Message* noHistory :
         std::initializer_list<const google::protobuf::Message*>{&halfAnItem, &largeItem, &deepItem}) {
        auto player = Join("Ann");
        TcpNetworkClient host(std::move(Claim()->Client), Key);
        host.WriteMessage(MatchMessageType::HistoryQueue, History(1));
        host.WriteMessage(MatchMessageType::HistoryQueue, *noHistory);
        // This queue is sound, but it follows the lost one. Delivering it would leave a gap in the
        // history that the player could not see.
        host.WriteMessage(MatchMessageType::HistoryQueue, History(2));
        PlayerInbox inbox;
        EXPECT_TRUE(Eventually([&] {
            player.ExtractMessagesFromNetworkStream(inbox);
            return player.HasLostHistory();
        }));
        EXPECT_FALSE(player.IsConnected());
        // Extracts once more after the connection has ended, to show that nothing came late. The
        // inbox was kept through all polls, so its single entry is History(1).
        player.ExtractMessagesFromNetworkStream(inbox);
        EXPECT_EQ(inbox.HistoryMessages.size(), 1u);
    }
}

TEST_F(Connection, OfTheHostLosesOnlyTheMessageThatDoesNotParse) {
    auto player = Join("Ann");
    TcpNetworkClient host(std::move(Claim()->Client), Key);
    ASSERT_TRUE(Eventually([&] { return player.IsConnected(); }));
    // Reads as an interrupt with a user name that is no text.
    CcgRpc::HistoryCard noInterrupt;
    noInterrupt.mutable_current_position()->set_owning_player_uid(-1);
    player.WriteMessage(MatchMessageType::Interrupt, noInterrupt);
    // Arrives only if the host goes on reading after the message that it dropped, so an inbox of
    // exactly one interrupt proves both halves.
    player.WriteMessage(MatchMessageType::Interrupt, CcgRpc::Interrupt());
    HostInbox inbox;
    EXPECT_TRUE(Eventually([&] {
        host.ExtractMessagesFromNetworkStream(inbox);
        return inbox.Interrupts.size() == 1;
    }));
    EXPECT_TRUE(HasLogged("Dropped a message of type 8 that does not parse"));
    EXPECT_TRUE(host.IsConnected());
}

TEST_F(Connection, AsksForHeartbeatsAndNoticesSilence) {
    auto player = Join("Ann");
    TcpNetworkClient host(std::move(Claim()->Client), Key);
    ASSERT_TRUE(Eventually([&] { return player.IsConnected(); }));
    EXPECT_FALSE(player.ReadyToSendHeartbeat());
    // Moves the clock forward without waiting. Fifteen seconds make the player's heartbeat due but
    // are not yet long enough to count as silence. The host's end does not ask for heartbeats.
    MonotonicClock::AdvanceForTest(15s);
    EXPECT_TRUE(player.ReadyToSendHeartbeat());
    EXPECT_FALSE(host.ReadyToSendHeartbeat());
    EXPECT_FALSE(player.IsHavingNetworkDifficulties());

    // Writing makes the next heartbeat not due again, but says nothing about whether the host is
    // still there.
    player.WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat());
    EXPECT_FALSE(player.ReadyToSendHeartbeat());
    // Together with the first step, 34 seconds have now passed without a word from the host.
    MonotonicClock::AdvanceForTest(19s);
    EXPECT_TRUE(player.IsHavingNetworkDifficulties());
    player.WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat());
    EXPECT_TRUE(player.IsHavingNetworkDifficulties()) << "the gap before still counts";
    // Only a message that is received ends the difficulties, and the player must extract it first,
    // hence the polling.
    host.WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat());
    PlayerInbox inbox;
    EXPECT_TRUE(Eventually([&] {
        player.ExtractMessagesFromNetworkStream(inbox);
        return !player.IsHavingNetworkDifficulties();
    }));
    EXPECT_FALSE(player.ReadyToSendHeartbeat());
}

TEST_F(Connection, IsNotOpenedWithALoginThatIsTooLong) {
    // A login has to fit a block of 256 bytes, which a name of 300 characters cannot. Join does
    // not throw but returns a client without a connection, whose writes fail and are logged.
    auto player = Join(std::string(300, 'x'));
    EXPECT_FALSE(player.IsConnecting());
    EXPECT_FALSE(player.WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat()));
    EXPECT_TRUE(HasLogged("Trying to write to null client"));
}

TEST_F(Connection, EndsWhenNobodyListens) {
    // The port is noted before the server stops, so the client dials one where nobody listens any
    // more.
    int port = Server.Port();
    Server.Stop();
    TcpNetworkClient player("127.0.0.1", port, {SecretKey, "Ann"}, Key);
    EXPECT_TRUE(Eventually([&] { return !player.IsConnecting(); }));
    EXPECT_FALSE(player.IsConnected());
}

TEST_F(Connection, ReadsFramesThatComeByteByByte) {
    // A raw socket takes the player's place, because TcpNetworkClient gives no control over how a
    // frame is cut up.
    Socket player = Socket::Connect("127.0.0.1", Server.Port());
    auto block = WriteLoginBlock({SecretKey, "Ann"});
    player.Write(block);
    TcpNetworkClient host(std::move(Claim()->Client), Key);
    auto frame = WriteFrame(MatchMessageType::Interrupt, CcgRpc::Interrupt(), Key);
    // Header and body both come in pieces of one byte, so the host has to gather them over many
    // reads.
    for (uint8_t byte : frame)
        player.Write({&byte, 1});
    HostInbox inbox;
    EXPECT_TRUE(Eventually([&] {
        host.ExtractMessagesFromNetworkStream(inbox);
        return inbox.Interrupts.size() == 1;
    }));
    // A second frame breaks off after 40 bytes, then the socket is replaced and thereby closed.
    // The host must end instead of waiting for the rest.
    player.Write(std::span(frame).first(40));
    player = Socket();
    EXPECT_TRUE(Eventually([&] { return !host.IsConnected(); }));
}

TEST_F(Connection, OutlivesAnyContentOfAMessage) {
    SocketListener door("127.0.0.1", 0);
    CcgRpc::HistoryQueue queue = History(-1);
    auto& card = *queue.mutable_queue(0)->add_affected_cards_array();
    card.add_enchantments()->set_title_loc_key("title");
    card.add_componentcards()->add_affected_attribute_name(5);
    *queue.mutable_queue(0)->mutable_full_game_state()->mutable_history_queue() = queue;

    // The fixed seed makes the same changes on every run, so a failure can be repeated.
    std::minstd_rand random(1);
    for (int round = 0; round < 100; ++round) {
        // There is no key at either end. With one, a changed byte would be refused with its frame
        // and would never reach the parser.
        TcpNetworkClient player("127.0.0.1", door.Port(), {}, std::nullopt);
        Socket host = *door.Accept(20s);
        std::vector<uint8_t> sent;
        for (int type : {1, 7, 8, 20, 21, 30, 31, 99}) {
            auto frame = WriteFrame(static_cast<MatchMessageType>(type), queue, std::nullopt);
            // Changes between none and seven bytes. The offset skips the header and the type byte
            // behind it, so sizes and types stay right and the damage falls on the message itself.
            for (int changes = random() % 8; changes > 0; --changes)
                frame[FrameHeaderSize + 1 + random() % (frame.size() - FrameHeaderSize - 1)] = random() % 256;
            sent.insert(sent.end(), frame.begin(), frame.end());
        }
        host.Write(sent);
        // Ends the stream after the last frame, so that the player finishes even in rounds where
        // every message was acceptable.
        host.StopWriting();

        PlayerInbox ofPlayer;
        HostInbox ofHost;
        EXPECT_TRUE(Eventually([&] {
            // Read before extracting: once it is true, the extraction below still takes whatever
            // came before the end.
            bool hasEnded = !player.IsConnecting() && !player.IsConnected();
            // Odd rounds sort messages as a player does and even rounds as a host does, so both
            // ways of handling each type meet damaged content.
            if (round % 2)
                player.ExtractMessagesFromNetworkStream(ofPlayer);
            else
                player.ExtractMessagesFromNetworkStream(ofHost);
            return hasEnded;
        }));
    }
}

// Else what waits for the player would fill the memory.
TEST_F(Connection, EndsWhenThePlayerReadsNothing) {
    auto player = Join("Ann");
    TcpNetworkClient host(std::move(Claim()->Client), Key);
    CcgRpc::InitClient large;
    // Each message is 10 MiB and the player never extracts. Fewer than 30 successful writes means
    // that at most 290 MiB were accepted before the host gave up.
    large.set_gameserver_version(std::string(10 << 20, 'x'));
    int written = 0;
    while (written < 100 && host.WriteMessage(MatchMessageType::InitClient, large))
        ++written;
    EXPECT_LT(written, 30);
    EXPECT_FALSE(host.IsConnected());
    EXPECT_TRUE(HasLogged("Trying to write to closed client"));
}

// The other process of the test below. It answers history with decisions.
TEST(DISABLED_OtherProcess, Plays) {
    // Fixed, because a key made at random could not be known to both processes. The host in the
    // test below uses the same one.
    ZAVOEncryption::Key key = {1, 2, 3};
    TcpNetworkClient player("127.0.0.1", std::stoi(getenv("MATCH_PORT")), {SecretKey, "Ann"}, key);
    while (player.IsConnecting() || player.IsConnected()) {
        PlayerInbox inbox;
        player.ExtractMessagesFromNetworkStream(inbox);
        for (const auto& queue : inbox.HistoryMessages) {
            CcgRpc::Decision decision;
            // Sends the hash back as the command uid, so the host can tell which history was
            // answered.
            decision.set_command_uid(queue->queue(0).asset_hash());
            player.WriteMessage(MatchMessageType::Decision, decision);
        }
        std::this_thread::sleep_for(1ms);
    }
}

TEST_F(Connection, IsMadeAgainAfterAProcessWasKilled) {
    std::string port = "MATCH_PORT=" + std::to_string(Server.Port());
    // On Linux this link leads to the running program, so the test starts a second copy of itself.
    std::string program = std::filesystem::read_symlink("/proc/self/exe");
    for (int round = 1; round <= 2; ++round) {
        const char* arguments[] = {program.c_str(), "--gtest_also_run_disabled_tests", "--gtest_filter=*OtherProcess*",
                                   nullptr};
        // This is the whole environment of the new process; nothing is inherited from this one.
        const char* environment[] = {port.c_str(), nullptr};
        pid_t process;
        ASSERT_EQ(posix_spawn(&process, program.c_str(), nullptr, nullptr, const_cast<char**>(arguments),
                              const_cast<char**>(environment)),
                  0);
        // Both rounds log in with the same secret key and name, so the second claim shows that the
        // killed player's seat can be taken again.
        auto seat = Claim();
        ASSERT_TRUE(seat);
        TcpNetworkClient host(std::move(seat->Client), ZAVOEncryption::Key{1, 2, 3});
        host.WriteMessage(MatchMessageType::HistoryQueue, History(round));
        HostInbox inbox;
        EXPECT_TRUE(Eventually([&] {
            host.ExtractMessagesFromNetworkStream(inbox);
            return !inbox.Decisions.empty();
        }));
        EXPECT_EQ(inbox.Decisions.at(0)->command_uid(), round);

        // SIGKILL cannot be caught, so the player has no chance to say goodbye. The host learns of
        // it only because the system closes the dead process's socket.
        kill(process, SIGKILL);
        EXPECT_TRUE(Eventually([&] { return !host.IsConnected(); }));
        // Collects the exit status, without which the killed process would remain as a zombie
        // until the tests end.
        waitpid(process, nullptr, 0);
    }
}

}  // namespace
