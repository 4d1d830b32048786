/*
 * Plays matches over TCP on the local machine, with a client that knows only messages, and checks
 * how the host treats players and spectators who come, leave, return or stay away. One thread
 * drives both ends: the waiting loop updates the match, lets the client read what has arrived and
 * asks whether the awaited state is reached. Long absences are made by pushing the match's clock
 * forward, so they take no real time. The last two tests use local connections for their players
 * instead.
 */
#include <gtest/gtest.h>

#include <thread>

#include "base/Stopwatch.h"
#include "match/protocol/TcpNetworkClient.h"
#include "tests/support/rules/RandomPlayer.h"
#include "tests/support/rules/TestHost.h"

using namespace std::chrono_literals;

namespace {

// Knows the protocol and nothing else.
class Client {
public:
    Client(int port, const std::string& secretKey, const EncryptionKey& key, const std::string& name = "Ann")
        : _link("127.0.0.1", port, {secretKey, name}, key) {}

    // Welcomes pile up, while the history goes item by item through the private overload, which
    // keeps the newest list and state.
    void Read() {
        PlayerInbox inbox;
        _link.ExtractMessagesFromNetworkStream(inbox);
        std::ranges::move(inbox.InitMessages, std::back_inserter(Welcomes));
        for (const auto& message : inbox.HistoryMessages) {
            for (const CcgRpc::HistoryItem& item : message->queue())
                Read(item);
        }
    }
    void Answer() {
        if (List.valid_commands().empty())
            return;
        EXPECT_TRUE(_link.WriteMessage(MatchMessageType::Decision, _chance.Decide(List)));
        // One answer per list: until Read brings the next one, further calls of Answer do nothing.
        List.Clear();
    }
    void Leave() { _link.Stop(); }
    void KickSpectators() {
        CcgRpc::Interrupt interrupt;
        interrupt.set_type(CcgRpc::KICK_SPECTATORS);
        EXPECT_TRUE(_link.WriteMessage(MatchMessageType::Interrupt, interrupt));
    }

    Inbox<CcgRpc::InitClient> Welcomes;
    CcgRpc::FullGameState State;
    CcgRpc::CardCommandList List;
    bool HasSeenMulligan = false;
    bool HasSeenEnd = false;
    bool IsKicked = false;

private:
    void Read(const CcgRpc::HistoryItem& item) {
        if (item.card_command_item().has_command_list())
            List = item.card_command_item().command_list();
        if (item.type() == CcgRpc::FULL_GAME_STATE)
            State = item.full_game_state();
        // The flags are or-ed, so an event once seen stays seen and a later item cannot clear it.
        HasSeenMulligan |= item.type() == CcgRpc::EVENT_MULLIGAN_START;
        HasSeenEnd |= item.type() == CcgRpc::EVENT_GAME_END;
        IsKicked |= item.type() == CcgRpc::EVENT_KICKED_FROM_GAME;
    }

    TcpNetworkClient _link;
    RandomPlayer _chance{1};
};

class Connections : public testing::Test {
protected:
    Connections() {
        // The first player may sit on either side.
        const bool isAnnHuman = Host.Ann.State->IsHuman;
        Person = isAnnHuman ? &Host.Ann : &Host.Ben;
        Rival = isAnnHuman ? &Host.Ben : &Host.Ann;
    }
    Client Join() { return Client(Server->Port(), Person->Key, Key); }
    // Whatever name the client gives itself.
    Client Watch(const TestHost::Player& player, const std::string& name = "Ann") {
        // The last digit depends only on the player watched. Watching the same player again
        // therefore uses the same key, by which the host knows a kicked spectator again whatever
        // his name.
        const std::string secretKey =
            "00000000-0000-4000-8000-00000000000" + std::string(&player == Person ? "3" : "4");
        Host.Match.Connections.InviteObserver(
            {.SecretKey = secretKey, .UserName = "Cleo", .PlayerUid = player.State->NetId.Id});
        return Client(Server->Port(), secretKey, Key, name);
    }
    // Answers before each check, which also empties the list. A condition that waits for an open
    // list would never see it here; use ReadUntil for that.
    template <class Condition>
    testing::AssertionResult PlayUntil(Client& client, Condition condition) {
        return ReadUntil(client, [&] {
            client.Answer();
            return condition();
        });
    }
    // Reads for the one client it is given; a condition that depends on others has to read for
    // them itself.
    template <class Condition>
    testing::AssertionResult ReadUntil(Client& client, Condition condition) {
        // Real time, since tests may stop MonotonicClock and the loop would then never give up.
        const auto deadline = std::chrono::steady_clock::now() + 30s;
        while (!condition()) {
            if (std::chrono::steady_clock::now() > deadline)
                return testing::AssertionFailure() << Host.Log.Take();
            Host.Match.Update();
            client.Read();
            std::this_thread::yield();
        }
        return testing::AssertionSuccess();
    }

    // Host is built from Server and Key, and members are initialised in the order they are
    // declared, so these two have to stay above it.
    EncryptionKey Key = ZAVOEncryption::GenerateKey();
    // Port 0 lets the system pick a free port, which Port() then tells the clients.
    std::shared_ptr<TcpNetworkServer> Server = std::make_shared<TcpNetworkServer>("127.0.0.1", 0);
    TestHost Host{{.Types = {PlayerType::Normal, PlayerType::AiOpponent},
                   .Properties = "'MulliganTimeInSeconds': 45, 'MainPhaseTimeInSeconds': 75",
                   .Server = Server,
                   .EncryptionKey = {Key->begin(), Key->end()}}};
    TestHost::Player* Person;
    TestHost::Player* Rival;
};

TEST_F(Connections, CarryAWholeMatch) {
    Client client = Join();
    EXPECT_TRUE(PlayUntil(client, [&] { return client.HasSeenEnd; }));
    EXPECT_TRUE(Host.Match.IsGameOver());
    ASSERT_EQ(client.Welcomes.size(), 1);
    EXPECT_EQ(client.Welcomes[0]->player_instance_id(), Person->State->NetId.Id);
}

TEST_F(Connections, BringBackWhoWasLost) {
    // No time has to pass for it.
    MonotonicClock::StandStillForTest();
    Client first = Join();
    ASSERT_TRUE(PlayUntil(first, [&] { return Person->State->QueryAttribute(AttributeType::TurnCount).Value > 2; }));
    // Reads without answering, so that the decision is still open when the player leaves.
    ASSERT_TRUE(ReadUntil(first, [&] { return !first.List.valid_commands().empty(); }));
    first.Leave();
    ASSERT_TRUE(ReadUntil(first, [&] { return Host.Match.StrandedGame; }));

    Client second = Join();
    ASSERT_TRUE(ReadUntil(second, [&] { return !second.List.valid_commands().empty(); }));
    EXPECT_FALSE(Host.Match.StrandedGame);
    EXPECT_EQ(second.Welcomes.size(), 1);
    EXPECT_EQ(second.State.player_states_size(), 2);
    // The open list comes back byte for byte. The first client still has its copy because only
    // Answer clears it.
    EXPECT_EQ(second.List.SerializeAsString(), first.List.SerializeAsString());
    EXPECT_TRUE(PlayUntil(second, [&] { return second.HasSeenEnd; }));
}

TEST_F(Connections, ShowTheMatchToSpectators) {
    Client player = Join();
    ASSERT_TRUE(PlayUntil(player, [&] { return Person->State->IsMyTurn; }));
    Client spectator = Watch(*Person);
    // Both spectators are called Cleo but watch different players, so kicking one must not go by
    // name alone.
    Client namesake = Watch(*Rival);
    ASSERT_TRUE(ReadUntil(player, [&] {
        spectator.Read();
        namesake.Read();
        return !spectator.State.player_states().empty() && !namesake.State.player_states().empty();
    }));
    EXPECT_TRUE(spectator.Welcomes[0]->is_spectating());
    EXPECT_EQ(Person->State->AttachedSpectators, (std::vector<std::string>{"Cleo"}));
    player.KickSpectators();
    EXPECT_TRUE(ReadUntil(player, [&] {
        spectator.Read();
        return spectator.IsKicked;
    }));
    EXPECT_TRUE(Person->State->AttachedSpectators.empty());
    EXPECT_EQ(Rival->State->AttachedSpectators, (std::vector<std::string>{"Cleo"}));
    // Who was kicked stays out, under any name.
    Client again = Watch(*Person, "Somebody else");
    EXPECT_TRUE(PlayUntil(player, [&] {
        again.Read();
        return !again.Welcomes.empty();
    }));
    // A refusal comes as a welcome too, with the reason set.
    EXPECT_EQ(again.Welcomes[0]->reject_reason(), CcgRpc::REJECT_KICKED);
}

TEST_F(Connections, OpenTheMulliganForASpectator) {
    Client player = Join();
    // ReadUntil sends no answers, so the mulligan is still open when the spectator comes in after
    // its start.
    ASSERT_TRUE(ReadUntil(player, [&] { return player.HasSeenMulligan; }));
    Client spectator = Watch(*Person);
    EXPECT_TRUE(ReadUntil(spectator, [&] { return spectator.HasSeenMulligan; }));
}

TEST_F(Connections, EndWithoutThoseWhoStayAway) {
    Client client = Join();
    ASSERT_TRUE(PlayUntil(client, [&] { return Person->State->IsMyTurn; }));
    client.Leave();
    ASSERT_TRUE(ReadUntil(client, [&] { return Host.Match.StrandedGame; }));
    // The computer has time.
    for (const auto& [minutes, isOver] : {std::pair(29, false), std::pair(2, true)}) {
        // The steps add up: after 29 minutes the match still waits, after 31 it is over and lost
        // for the one who left.
        MonotonicClock::AdvanceForTest(std::chrono::minutes(minutes));
        Host.Match.Update();
        EXPECT_EQ(Host.Match.IsGameOver(), isOver);
    }
    EXPECT_EQ(Host.Match.LoserId, Person->State->NetId);
}

TEST_F(Connections, TellLatecomersThatTheMatchNeverBegan) {
    // Nobody has joined by then, so the match ends unbegun, and the host must still answer whoever
    // connects afterwards.
    MonotonicClock::AdvanceForTest(TestHost::TooLongAway);
    Host.Match.Update();
    ASSERT_TRUE(Host.Match.IsGameOver());
    Client late = Join();
    ASSERT_TRUE(ReadUntil(late, [&] { return !late.Welcomes.empty(); }));
    EXPECT_EQ(late.Welcomes[0]->reject_reason(), CcgRpc::REJECT_NO_OPPONENT);
}

TEST(DesertedMatch, EndsSoonForWhoeverWaitsForAnOpponentThatNeverComes) {
    TestHost host({.Server = std::make_shared<TcpNetworkServer>("127.0.0.1", 0)});
    host.Match.Connect(host.Ann.Key, host.Ann.Connection, "Ann");
    for (const auto& [seconds, isOver] : {std::pair(29, false), std::pair(2, true)}) {
        // After 29 seconds Ann still waits; after 31 the match is over.
        MonotonicClock::AdvanceForTest(std::chrono::seconds(seconds));
        host.Step();
        EXPECT_EQ(host.Match.IsGameOver(), isOver);
    }
    EXPECT_EQ(host.Ann.Connection->InitMessages.back()->reject_reason(), CcgRpc::REJECT_NO_OPPONENT);
}

TEST(DesertedMatch, IsLostByWhoeverLeftClearlyEarlier) {
    // The host may notice two who lose the line together up to half a minute apart.
    for (const auto& [secondsBetween, hasLoser] : {std::pair(60, true), std::pair(20, false)}) {
        TestHost host;
        host.Begin();
        for (TestHost::Player* leaving : {&host.Ben, &host.Ann}) {
            leaving->Connection->IsConnected = false;
            host.Step();
            EXPECT_FALSE(host.Match.IsGameOver());
            // Ben leaves first. The clock then moves by the gap under test, and once Ann has left
            // too, by the full time of absence, so the next step ends the match. With 60 seconds
            // between them Ben loses; with 20 they count as lost together and there is no loser.
            MonotonicClock::AdvanceForTest(leaving == &host.Ben ? std::chrono::seconds(secondsBetween)
                                                                : TestHost::TooLongAway);
        }
        host.Step();
        EXPECT_TRUE(host.Match.IsGameOver());
        EXPECT_EQ(host.Match.LoserId, hasLoser ? host.Ben.State->NetId : PlayerUniqueId()) << secondsBetween;
    }
}

}  // namespace
