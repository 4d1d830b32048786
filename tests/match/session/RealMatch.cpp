/*
 * Plays one match between separate client processes and a backend that runs inside the test. The
 * same test is entered in each process: one with a role becomes a player, the one without starts
 * the backend, the accounts and the three clients. Two clients play by chance, and one of them
 * reconnects on the way; the third watches a friend. Each client checks its own view of the match,
 * and the parent process only asks whether it succeeded.
 */
#include <gtest/gtest.h>

#include "base/Stopwatch.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/social/Relations.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/session/GameNetworkManager.h"
#include "services/core/social/Friends.h"
#include "services/core/social/Presence.h"
#include "services/features/matches/Matching.h"
#include "tests/support/localserver/ClientProcess.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/RunningBackend.h"
#include "tests/support/rules/RandomPlayer.h"
#include "tests/support/ui/TestTexts.h"
#include "ui/settings/SettingsManager.h"

namespace {

// A player of the backend at the address, with a board that plays by chance.
class Player {
public:
    // Returns only after the sign-on has been waited for, so a new player can ask for a match at
    // once. The generator is seeded with the length of the name, which makes a player's choices
    // repeatable.
    Player(const std::string& name, const std::string& backend) : _chance(static_cast<int32_t>(name.size())) {
        _player.Choices = {UserChoice::Option_1};
        _player.Credentials = {{name, "Secret12"}};
        LoadTexts();
        auto settings = Make<ServicesSettings>();
        settings->LocalConfigUrl = backend + "/config.json";
        _client.Add<HTTPUtils>();
        _client.Add<SettingsManager>();
        _root = _client.Add<ServicesManager>();
        Session = _client.Add<GameNetworkManager>();
        // The delegate keeps a pointer to this player, as the board's listeners do later, so a
        // Player must not be copied or moved. It is set before Init, ahead of anything that could
        // open a board.
        Session->LoadGameBoardDelegate = [this] { OpenBoard(); };
        _root->Init(settings);
        Reach("sign-on", [&] { return _root->IsReady(); });
    }

    // Runs the client until the condition holds. If it never does, the failure is recorded under
    // the given name, and the caller goes on.
    void Reach(const char* what, const std::function<bool()>& isSo) {
        // A whole match may take longer than one wait.
        EXPECT_TRUE(_client.RunUntil(isSo) || _client.RunUntil(isSo) || _client.RunUntil(isSo)) << what;
    }
    std::vector<std::string> TakeErrors() { return _client.TakeErrors(); }
    void AskForMatch() {
        _root->Matching->MatchRequestAdd(
            {.deckId = 1, .matchType = MatchType::Multi, .matchMode = MatchMode::PracticeBattle, .matchSeed = 7},
            [](auto&&) {});
    }
    // As soon as a friend plays.
    void Watch() {
        Friends& friends = *_root->Friends;
        friends.ChangeRefreshRate(Friends::RefreshRate::Foreground);
        Reach("friend in a match", [&] {
            // Moving the clocks at each check brings the next refresh of the friends nearer
            // without waiting for it in real time.
            _client.SetClocksForward(0.003);
            return !friends.Online().empty() && Presence::IsInMPMatch(friends.Online()[0].State());
        });
        // The answer may come after Watch has returned, so the callback may use members but no
        // local variables.
        _root->Matching->MatchRequestSpectate(friends.Online()[0].ouid, [&](const auto& answer) {
            Session->ProcessMatchReady(*answer.gameReadyPlayerClient, true);
        });
    }
    void SeeTheEnd() {
        Reach("end of the match", [&] { return HasEnded; });
        Session->StopMatch();
        EXPECT_TRUE(Session->IsOutsideOfMatch());
    }

    Ref<GameNetworkManager> Session;
    int Welcomes = 0;
    int Turns = 0;
    bool HasEnded = false;

private:
    void OpenBoard() {
        auto board = _client.Add<MatchNetworkClient>("MatchNetworkClient");
        // A scenario id arrives with each welcome, also after a reconnection. If list 12 was
        // answered but the answer got lost, the list comes again with the same number, and See
        // would skip it because 12 <= 12. Setting the number back to 0 lets it be answered again.
        board->OnScenarioId.Add([this](int32_t) {
            Welcomes++;
            // The open list comes again.
            _answeredList = 0;
        });
        board->OnBoardHistory.Add([this](const MatchNetworkClient::History& history) {
            for (const CcgRpc::HistoryItem& item : history->queue())
                See(item);
        });
    }
    void See(const CcgRpc::HistoryItem& item) {
        // Turns and the end are noted before the return below, so that they count for the watcher
        // too. The comparison adds 1 or 0.
        Turns += item.type() == CcgRpc::EVENT_TURN_START;
        HasEnded = HasEnded || item.type() == CcgRpc::EVENT_GAME_END;
        const CcgRpc::CardCommandList& list = item.card_command_item().command_list();
        // Answers only a list that has commands, is newer than the last one answered and is meant
        // for this player. A watcher never answers.
        if (Session->IsSpectating() || list.valid_commands().empty() || list.list_uid() <= _answeredList ||
            PlayerUniqueId(item.acting_player_instance_id()) != Session->GetLocalPlayerNetId())
            return;
        // Noted before sending, so the same list in a later item is not answered twice.
        _answeredList = list.list_uid();
        Session->SendDecision(_chance.Decide(list));
    }

    TestClient _client;
    TestPlayer _player;
    Ref<ServicesManager> _root;
    RandomPlayer _chance;
    // Zero stands for none answered yet, so only lists with a number above zero are ever answered.
    int32_t _answeredList = 0;
};

void Play(const std::string& role) {
    // The role is the name, a space and the address: for "Ben" the address begins at index 4.
    std::string name = role.substr(0, role.find(' '));
    Player player(name, role.substr(name.size() + 1));
    if (name == "Zoe") {
        player.Watch();
        player.SeeTheEnd();
        EXPECT_GT(player.Turns, 0);
        return;
    }
    player.AskForMatch();
    if (name == "Ben") {
        // Turns of both sides are counted, so this is the third turn of the match, not of this
        // player. By then there is a state worth coming back to.
        player.Reach("third turn", [&] { return player.Turns >= 3; });
        player.Session->ForceReconnect(true);
        // The forced reconnection logs exactly this one error. Anything else in the list means
        // that coming back did not go smoothly.
        EXPECT_EQ(player.TakeErrors(), std::vector<std::string>{"Force Reconnect"});
    }
    player.SeeTheEnd();
    // The player who reconnected is welcomed a second time; a second welcome for the other would
    // mean an unexpected loss of connection.
    EXPECT_EQ(player.Welcomes, name == "Ben" ? 2 : 1);
}

}  // namespace

TEST(RealMatch, IsPlayedToItsEndWhileOneComesBackAndOneWatches) {
    // Only a client process has a role. It must return here, or it would start a backend and
    // further clients of its own.
    if (auto role = ClientProcess::Role())
        return Play(*role);
    // Tests before this one may have stopped the clock of the process, and have removed their folder.
    MonotonicClock::StandStillForTest();
    Files::MakeFolders(Files::PersistentFolder());
    RunningBackend running;
    running.Server.Run([&] {
        std::string mia = LocalServer::Accounts::Add(running.Backend, "Mia", "Secret12");
        LocalServer::Accounts::Add(running.Backend, "Ben", "Secret12");
        std::string zoe = LocalServer::Accounts::Add(running.Backend, "Zoe", "Secret12");
        // The watcher finds the match through the list of friends, so this relation has to exist
        // before the clients start.
        LocalServer::Relations(running.Backend).Add(LocalServer::Relations::Kind::Friend, zoe, mia);
        // The clock stands still, so the server moves it by hand: 5 milliseconds at each call,
        // which come every 0.005 seconds, keep it near real time. The backend is updated after the
        // step and sees the new time.
        running.Server.Every(0.005, [&] {
            MonotonicClock::AdvanceForTest(std::chrono::milliseconds(5));
            running.Backend.Update();
        });
    });
    const std::string address = " " + running.Server.Url();
    // All three are started before the first is waited for, because they need one another: a
    // single player would wait for an opponent in vain. They are declared after the backend and so
    // are destroyed before it.
    ClientProcess mia("Mia" + address), ben("Ben" + address), zoe("Zoe" + address);
    EXPECT_TRUE(mia.Succeeds());
    EXPECT_TRUE(ben.Succeeds());
    EXPECT_TRUE(zoe.Succeeds());
}
