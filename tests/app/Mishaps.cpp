/*
 * Runs one test in three processes: the parent holds the shared backend and starts two clients,
 * which enter the same test again with a role and play from there. A client steps its game frame
 * by frame, answers what the board asks, meets random mishaps and now and then compares its board
 * with a spectator's. Its matching calls go over a loopback connection to the parent, which
 * carries them out for the account named in the path. A match passes when what the player was
 * shown or told agrees with the result the backend has stored.
 */
#include <unistd.h>

#include <chrono>
#include <random>
#include <thread>

#include "base/Files.h"
#include "base/Preferences.h"
#include "base/Text.h"
#include "config/match/MatchMode.h"
#include "engine/GameTime.h"
#include "engine/Scenes.h"
#include "engine/draw/Screen.h"
#include "localserver/social/Relations.h"
#include "match/board/ActionSequenceInstance.h"
#include "services/core/AccountWide.h"
#include "services/features/matches/Matching.h"
#include "tests/support/app/BoardDifferences.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/FromOutside.h"
#include "tests/support/app/RestlessPlayer.h"
#include "tests/support/app/TestTable.h"
#include "tests/support/engine/Loopback.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/ClientProcess.h"
#include "tests/support/localserver/RunningBackend.h"
#include "tests/support/localserver/Visitor.h"
#include "ui/localisation/LocalizationManager.h"

// Two whole clients, each in a process of its own, play each other on one backend. Meanwhile their windows change
// shape, their lines break and they are started anew, the opening hand and the last blow not excepted. MATCHES=10 plays
// so many, SEED=5 others.

namespace {

// So much faster than real clocks run those of the backend, and at most those of the clients, so that they keep step.
constexpr int Pace = 20;

class ClumsyPlayer : public TestGame {
public:
    struct Seat {
        std::string Name;
        std::string Ouid;
        int Port;
    };
    // One seed feeds both generators, so mishaps and decisions are drawn from the same sequences
    // again when the seed is the same.
    ClumsyPlayer(Seat seat, unsigned seed) : _seat(std::move(seat)), _chance(seed), _decisions(static_cast<int>(seed)) {
        // The rest of the backend is this client's own.
        for (const char* method : {"GET", "POST"}) {
            // GET and POST alike are passed on, and Ask sends both as POST.
            Http.Handlers.Add(method, "/Matching/*", [this](const ServerRequest& request) {
                return ServerReply{.Body = Ask(_seat.Ouid, request.Path, request.Body)};
            });
        }
    }

    void PlayMatch() {
        _history = _told = "";
        // Live only ever writes win or loss here, so a match that shows neither counts as a draw.
        _shown = "draw";
        _hasSeenEnd = false;
        _frames = 0;
        // Counted before the request, so that one more entry later proves that this very match has
        // ended, even if the client was restarted in between.
        const size_t before = Results().size();
        Services().Matching->MatchRequestAdd(
            {.deckId = 1, .matchType = MatchType::Multi, .matchMode = MatchMode::VersusBattle}, [](auto&&) {});
        ASSERT_TRUE(Until([] { return IsInMatch(); }, 600)) << _seat.Name << " finds no match";
        _awaitsOpeningHand = true;
        // Whoever was closed comes back to the match, or to the menus.
        while (!HasFailure() && !(IsAtRest() && Results().size() > before)) {
            Live();
            // The limit is 216000 frames for each match, counted here and not in the frames that
            // waits such as Until run.
            ASSERT_LT(_frames++, 60 * 60 * 60) << _seat.Name << " never gets home:" << _history;
        }
        const std::string result = Results()[0]["result"].AsText();
        std::cout << _seat.Name << ":" << _history << " -> " << result << (_hasSeenEnd ? ", seen" : "") << _told << ", "
                  << _comparisons << " boards compared" << std::endl;
        const char* about = result == "win"    ? "matchError.won"
                            : result == "loss" ? "matchError.lost"
                                               : "matchError.drawn";
        // Whoever did not see the end must have been told of it by a notice in the menus. The
        // leading space is there because ReadNotice puts one before the text.
        if (!_hasSeenEnd)
            EXPECT_EQ(_told, " " + Localized(about)) << _seat.Name << _history;
        else
            EXPECT_EQ(_shown, result) << _seat.Name << _history;
        // Rest may also mean the end screen, so the way home is taken before another match can be
        // requested.
        ASSERT_TRUE(RestlessPlayer(*this, 1).FindWayHome());
        for (const std::string& error : TakeErrors())
            ADD_FAILURE() << _seat.Name << _history << ": " << error;
    }

private:
    static bool HasFailure() { return testing::Test::HasFailure(); }
    static bool IsInMatch() {
        return Scenes::Active() == GameNetworkManager::MatchScene && BoardPlayer::Controller() &&
               GameNetworkManager::Instance() && !GameNetworkManager::Instance()->IsOutsideOfMatch();
    }
    static bool IsAtRest() {
        return Scenes::Active() == "MainMenu" && (CurrentState() == "MainMenu" || CurrentState() == "EndGameState");
    }

    // The shared backend, on behalf of an account.
    std::string Ask(const std::string& ouid, const std::string& path, const std::string& body) const {
        const int server = Loopback::Connect(_seat.Port);
        // The account becomes part of the path: /Matching/reserve is sent as /as/, the account and
        // then /Matching/reserve. Closing the connection after the answer is what ends the read
        // loop below.
        const std::string request = "POST /as/" + ouid + path +
                                    " HTTP/1.1\r\nhost: 127.0.0.1\r\nconnection: close\r\n" +
                                    "content-length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
        EXPECT_EQ(write(server, request.data(), request.size()), std::ssize(request));
        std::string answer;
        char part[4096];
        for (ssize_t size = 0; (size = read(server, part, sizeof part)) > 0;)
            answer.append(part, static_cast<size_t>(size));
        close(server);
        return answer.substr(answer.find("\r\n\r\n") + 4);
    }
    JsonValue::List Results() const {
        // Asked of the shared backend directly, since the client's own handlers pass on only
        // matching calls and its own backend does not hold this result.
        return JsonValue::Parse(Ask(_seat.Ouid, "/Stats/fetch", "{}"))["matchHistory"].Items();
    }

    void Live() {
        Step();
        // The sleep keeps a client from running ahead of the backend: at a Pace of 20, a frame of
        // 20 ms would take at least 1 ms of real time.
        std::this_thread::sleep_for(std::chrono::microseconds(static_cast<int>(1e6 * FrameTime / Pace)));
        // The menus forget it.
        using enum SettingsData::EndGameType;
        if (Scenes::Active() == GameNetworkManager::MatchScene &&
            SettingsManager::Instance()->GameCompletionType != None)
            _shown = SettingsManager::Instance()->GameCompletionType == Win ? "win" : "loss";
        if (!IsInMatch())
            return ReadNotice();
        // Once set, this stays set until the next match, so a later restart does not undo that the
        // end was seen.
        _hasSeenEnd |= Preferences::GetInt(AccountNotes::KeyOf("IsInMatch")) == 0;
        if (GameTime::Now() > _lineReturnsAt)
            GameNetworkManager::Instance()->ForceClientDisconnect = false;
        // Nobody is told again what has begun to show.
        if (!_hasSeenEnd)
            MeetMishap();
        // Asked again because a mishap may just have closed the game, and Play relies on a board
        // being there.
        if (IsInMatch())
            Play();
    }

    void ReadNotice() {
        if (const Ref<SceneObject> text = Find("_genericTopBodyText")) {
            // The text is read before the button is pressed, as the notice is gone afterwards. A
            // later notice replaces an earlier one.
            _told = " " + TextOf("_genericTopBodyText");
            Press("_buttonConfirm");
            Until([] { return !Find("_genericTopBodyText"); });
        }
    }

    static bool IsLastBlow() {
        // Looks through the sequences still queued for one that ends the game. Entries without a
        // sequence or template are passed over.
        return std::ranges::any_of(TestTable::Board().ActionSequenceQueue, [](const auto& next) {
            return next && next->SequenceTemplate && next->SequenceTemplate->GetHistoryType() == CcgRpc::EVENT_GAME_END;
        });
    }

    void MeetMishap() {
        constexpr unsigned FramesBetween = 2500, LastFrames = 60;
        const bool isOpening = _awaitsOpeningHand && BoardPlayer::Input().IsWaitingOnMulliganDecision();
        // Drawn once a frame: about 1 in 2500 as a rule, but 1 in 60 during the opening hand and
        // the last blow, which pass too quickly to be hit otherwise.
        const unsigned oneIn = isOpening || IsLastBlow() ? LastFrames : FramesBetween;
        if (_chance() % oneIn != 0)
            return;
        // Any mishap uses up the raised odds for the opening hand, or a client could be closed
        // there over and over.
        _awaitsOpeningHand = false;
        const std::string when = isOpening ? "(opening hand)" : IsLastBlow() ? "(last blow)" : "";
        switch (_chance() % 3) {
            case 0: {
                constexpr std::pair<int, int> Sizes[] = {
                    {1280, 720}, {1024, 768}, {1720, 720}, {1920, 1080}, {900, 900}};
                const auto [width, height] = Sizes[_chance() % std::size(Sizes)];
                _history += " shape" + when;
                return Screen::SetResolution(width, height);
            }
            case 1:
                _history += " line" + when;
                // The line stays broken for 0 to 19 whole seconds of game time. Live restores it
                // in the first frame in a match after that.
                _lineReturnsAt = GameTime::Now() + static_cast<float>(_chance() % 20);
                GameNetworkManager::Instance()->ForceClientDisconnect = true;
                return;
            default:
                _history += " closed" + when;
                ServicesManager::RebootApplication();
                // Waits until the old match scene is gone, so that Live does not take it for the
                // match the client comes back to.
                Until([] { return Scenes::Active() != GameNetworkManager::MatchScene; });
        }
    }

    void Play() {
        const BoardInput& input = BoardPlayer::Input();
        const CcgRpc::CardCommandList* list = input.List();
        const bool isAsked = list && !input.Conductor().HasSequenceInProgress() && input.CanLocalPlayerTakeAction() &&
                             !GameNetworkManager::Instance()->IsHavingConnectionIssues();
        // The board must have been asking for 20 frames in a row. One frame of animation or
        // connection trouble starts the count anew.
        _askedFrames = isAsked ? _askedFrames + 1 : 0;
        constexpr int FramesToThink = 20;
        if (_askedFrames < FramesToThink)
            return;
        _askedFrames = 0;
        if (!list->is_mulligan_phase() && _chance() % 8 == 0)
            CompareBoards();
        // CompareBoards runs further frames, in which the match may end or the list be replaced.
        // The old pointer is therefore only compared, and read just when it is still the current
        // one.
        if (IsInMatch() && input.List() == list)
            GameNetworkManager::Instance()->SendDecision(_decisions.Decide(*list));
    }

    // With what a friend who comes to watch is told.
    void CompareBoards() {
        // The number is kept rather than the list, which may be gone by the time the spectator has
        // its board.
        const int32_t list = BoardPlayer::Input().List()->list_uid();
        const JsonValue id = JsonValue::Parse(Ask("watcher", "/Matching/reserve", "{}"))["requestId"];
        // The word watcher stands in place of an account, which the parent process fills in. The
        // reserved id is needed to ask for the seat.
        const JsonValue seat = JsonValue::Parse(Ask(
            "watcher", "/Matching/spectate", JsonValue().Set("requestId", id).Set("friendOuid", _seat.Ouid).Write()));
        Visitor watcher(seat["gameReadyPlayerClient"], "spectatorId");
        // The client goes on stepping while the spectator catches up, so both are moved along in
        // the same loop.
        Until([&] {
            watcher.Play();
            return watcher.Board.player_states_size() > 0;
        });
        const auto differences = BoardDifferences::From(watcher.Board, TestTable::Board());
        const CcgRpc::CardCommandList* now = IsInMatch() ? BoardPlayer::Input().List() : nullptr;
        // Boards are only comparable if the client still has the same decision before it.
        // Otherwise, or if the spectator got no players in time, the differences found are dropped
        // and not counted.
        if (!now || now->list_uid() != list || watcher.Board.player_states_size() == 0)
            return;
        _comparisons++;
        for (const std::string& difference : differences)
            ADD_FAILURE() << _seat.Name << _history << ": " << difference;
    }

    const Seat _seat;
    std::mt19937 _chance;
    RandomPlayer _decisions;
    int _frames = 0;
    int _askedFrames = 0;
    int _comparisons = 0;
    float _lineReturnsAt = 0;
    bool _awaitsOpeningHand = false;
    bool _hasSeenEnd = false;
    std::string _shown;
    std::string _told;
    // The mishaps of this match in the order they happened, added to failure messages so that it
    // can be told what led up to them.
    std::string _history;
};

void Play(const std::string& role) {
    const std::vector<std::string> words = Text::Split(role, ' ');
    // A role reads as name, account and port, parted by spaces. Each name gets its own folder, so
    // the two clients do not overwrite each other's files.
    Files::SetPersistentFolder(Files::Join(Files::PersistentFolder(), words[0]));
    const int seed = FromOutside("SEED", 1);
    // Doubling keeps the seeds of all runs apart: SEED=5 gives Mia 10 and Ben 11, SEED=6 gives 12
    // and 13.
    ClumsyPlayer player({words[0], words[1], std::stoi(words[2])},
                        static_cast<unsigned>(2 * seed + (words[0] == "Ben")));
    for (int match = FromOutside("MATCHES", 1); match > 0 && !testing::Test::HasFailure(); match--)
        player.PlayMatch();
}

}  // namespace

TEST(Mishaps, NeitherPlayerIsToldAnythingButTheTruth) {
    // A client process ends its part here and must not go on to start a backend and clients of its
    // own.
    if (auto role = ClientProcess::Role())
        return Play(*role);
    // From here on, the parent's clock moves only through AdvanceForTest below.
    MonotonicClock::StandStillForTest();
    Files::MakeFolders(Files::PersistentFolder());
    RunningBackend running;
    std::string mia, ben, watcher;
    running.Server.Run([&] {
        mia = BackendCalls::AddPlayer(running.Backend, "Mia");
        ben = BackendCalls::AddPlayer(running.Backend, "Ben");
        watcher = BackendCalls::AddPlayer(running.Backend, "Zoe");
        running.Backend.IsConnected = [](auto&&) { return true; };
        for (const std::string& player : {mia, ben}) {
            LocalServer::Relations(running.Backend).Add(LocalServer::Relations::Kind::Friend, watcher, player);
            // Only who has told what they do can be watched.
            running.Backend.Presences[player] = {};
        }
        running.Server.Handlers.Add("POST", "/as/*", [&](const ServerRequest& request) {
            // The path begins with a slash, so the first word is empty: words[2] is the account,
            // words[3] the endpoint type and words[4] the method.
            const std::vector<std::string> words = Text::Split(request.Path, '/');
            return ServerReply{.Body =
                                   BackendCalls::As(running.Backend, words[2] == "watcher" ? watcher : words[2],
                                                    ParseEnum<EndpointType>(words[3]).value(), words[4],
                                                    request.Body.empty() ? JsonValue() : JsonValue::Parse(request.Body))
                                       .Write()};
        });
        // Every 5 ms the backend lives through 20 steps of 5 ms, which is 100 ms. Updating after
        // each small step keeps its timers from being passed in one leap.
        running.Server.Every(0.005, [&] {
            for (int step = 0; step < Pace; step++) {
                MonotonicClock::AdvanceForTest(std::chrono::milliseconds(5));
                running.Backend.Update();
            }
        });
    });
    const std::string port = " " + std::to_string(running.Server.Port());
    // Both are started before either is asked for its outcome, since each needs the other as its
    // opponent.
    ClientProcess first("Mia " + mia + port), second("Ben " + ben + port);
    EXPECT_TRUE(first.Succeeds());
    EXPECT_TRUE(second.Succeeds());
}
