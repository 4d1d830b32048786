/*
 * Runs the built client, the local server and ./play as processes of their own and judges them
 * from outside, by their output, exit statuses, HTTP answers and ports. Program starts a process
 * with its output in a log, WaitFor searches that log, and End or the destructor stops the
 * process. VirtualScreen wraps such a process and has to exist before the client that draws on it.
 * A TestClient or TestGame in this process supplies the folder. The tests share fixed ports and
 * the environment, so they have to run one after the other.
 */
#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Preferences.h"
#include "base/Text.h"
#include "config/match/MatchMode.h"
#include "engine/input/Mouse.h"
#include "engine/net/HttpRequest.h"
#include "match/protocol/Socket.h"
#include "services/core/LocalizedLanguage.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "tests/support/Eventually.h"
#include "tests/support/app/TestGame.h"
#include "tests/support/localserver/BackendCalls.h"

using namespace std::chrono_literals;

namespace {

// A program of this build, or else of the system, with its output in a file.
class Program {
public:
    Program(const std::string& name, std::vector<std::string> options, std::string log) : _log(std::move(log)) {
        // A program beside this test binary wins: from /x/build/quick/tests, "client" becomes
        // /x/build/quick/client. Otherwise the name stays, and posix_spawnp searches PATH for a
        // plain name like "sh" but takes "./play" from the working directory.
        std::filesystem::path built = std::filesystem::read_symlink("/proc/self/exe").replace_filename(name);
        options.insert(options.begin(), std::filesystem::exists(built) ? built.string() : name);
        // These pointers lead into the strings of options, so the vector must not change between
        // here and the spawn.
        std::vector<char*> arguments;
        for (std::string& option : options)
            arguments.push_back(option.data());
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        // Appends, so a log used by two programs in turn keeps the words of the first, and WaitFor
        // finds them for the second too.
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, _log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        EXPECT_EQ(posix_spawnp(&_process, arguments[0], &files, nullptr, arguments.data(), environ), 0) << name;
        posix_spawn_file_actions_destroy(&files);
    }
    ~Program() { End(); }

    bool WaitFor(std::string_view words, std::chrono::seconds patience = 60s) const {
        return Eventually([&] { return Output().find(words) != std::string::npos; }, patience);
    }
    // As by Control-C, or without a warning. Answers its status.
    int End(int signal = SIGINT) {
        int status = -1;
        // Taking the number out makes a second call, such as the destructor's, do nothing and
        // answer -1. The check also keeps 0 from kill, which would signal the test's own process
        // group.
        if (pid_t process = std::exchange(_process, 0)) {
            kill(process, signal);
            // One that goes on fails its own test, and not all that follow.
            if (!Eventually([&] { return waitpid(process, &status, WNOHANG) != 0; }, 120s)) {
                kill(process, SIGKILL);
                waitpid(process, &status, 0);
            }
        }
        return status;
    }
    std::string Output() const { return Files::Read(_log).value_or(""); }

private:
    std::string _log;
    pid_t _process = 0;
};

bool DoesBackendListen(int port = 3000) {
    const std::string address = Format("127.0.0.1:{0}/config.json", port);
    // Without --fail curl ends with 0 on any HTTP answer, even 404, so this asks only whether
    // something answers. --noproxy keeps a proxy from the environment out of it.
    return std::system(("curl --silent --noproxy '*' --output /dev/null " + address).c_str()) == 0;
}

// Ends both and looks through what they have said.
void ExpectGoodEnd(Program& client, Program& server) {
    EXPECT_EQ(client.End(), 0) << client.Output();
    EXPECT_EQ(server.End(), 0) << server.Output();
    for (const std::string& line : Text::Split(client.Output() + server.Output(), '\n'))
        EXPECT_FALSE(line.starts_with("Error: ") || line.starts_with("Exception: ")) << line;
}

// Where programs show their windows, with a number that nobody else has.
class VirtualScreen {
public:
    // With -displayfd 1 Xvfb chooses a free number and prints it into the log, and 2>/dev/null
    // keeps its other words out. Through exec the shell becomes Xvfb, so the signal from End
    // reaches it directly.
    explicit VirtualScreen(const std::string& log)
        : _program("sh", {"-c", "exec Xvfb -displayfd 1 -screen 0 1280x720x24 2>/dev/null"}, log) {
        // The number is complete once its newline is there. "7" then gives the DISPLAY ":7", which
        // programs started later inherit.
        EXPECT_TRUE(_program.WaitFor("\n")) << "Xvfb does not start";
        setenv("DISPLAY", (":" + std::string(Text::Trim(_program.Output()))).c_str(), true);
    }
    ~VirtualScreen() { unsetenv("DISPLAY"); }

    // Counted from the lower left, like all places in the client.
    static void Click(Vector2 place) {
        // xdotool counts from the top, so y is turned over at the screen's height: (640, 100) is
        // clicked at 640 620.
        std::string command =
            Format("xdotool mousemove {0} {1} click 1", std::lround(place.x), std::lround(720 - place.y));
        EXPECT_EQ(std::system(command.c_str()), 0) << command;
    }

private:
    Program _program;
};

}  // namespace

TEST(RealPrograms, ClientSignsOnAtTheLocalServerAndReachesTheMenu) {
    // Only for its folder, in which the device of a known player is prepared.
    TestClient preparation;
    std::string folder = Files::PersistentFolder();
    HttpHandlers handlers;
    LocalServer::LocalBackend backend(handlers, folder);
    std::string ouid = BackendCalls::AddPlayer(backend, "Mia");
    // Ties this device to the new account, so that the client program signs on as a known player.
    backend.Change(&LocalServer::StoredState::devices, OrvoAuthUtilities::GetDeviceId()) = ouid;
    BackendCalls::AsOperator(backend, "grant", JsonValue().Set("unlocked", true));
    // A backend ends when another one writes into its file.
    EXPECT_TRUE(backend.SaveChanges());
    // The German sentence awaited from the second client rests on this. It has to be saved before
    // a client starts, because another process can't see what is only in this one's memory.
    Preferences::SetInt("CurrentLanguage", static_cast<int>(LocalizedLanguage::de_DE));
    Preferences::SaveNow();

    Program server("localserver", {"--data", folder}, Files::Join(folder, "server.out"));
    ASSERT_TRUE(server.WaitFor("The backend listens")) << server.Output();
    Program client("client", {"--headless", "--data", folder}, Files::Join(folder, "client.out"));
    // The last question of the menu's first checks to the backend.
    EXPECT_TRUE(client.WaitFor("DailyRewards.AcceptReward result")) << client.Output();
    Program second("client", {"--headless", "--data", folder}, Files::Join(folder, "second.out"));
    EXPECT_TRUE(second.WaitFor("Das Spiel läuft bereits.")) << second.Output();
    ExpectGoodEnd(client, server);
}

TEST(RealPrograms, WhatTheBackendHasAnsweredOutlivesAKill) {
    TestClient client;
    const std::string folder = Files::PersistentFolder();
    auto signOn = [](const std::string& device, bool isNew) {
        const JsonValue body = JsonValue().Set("deviceId", device).Set("createAccount", isNew);
        return HttpRequest::Send(
            {.Url = "http://127.0.0.1:3000/Account/orvoDeviceIdLogin", .Method = "POST", .Body = body.Write()});
    };
    auto accountIn = [](const Ptr<HttpRequest>& answered) {
        return JsonValue::Parse(answered->Body())["data"]["ouid"].AsText();
    };
    // The accounts that were answered for, by device, from all rounds so far. Each new server has
    // to know every one of them.
    std::map<std::string, std::string> accounts;
    for (int round = 0; round < 6; round++) {
        // Each round has its own log, since WaitFor would find the earlier server's line in a
        // shared one.
        Program server("localserver", {"--data", folder}, Files::Join(folder, "server" + std::to_string(round)));
        ASSERT_TRUE(server.WaitFor("The backend listens")) << server.Output();
        for (const auto& [device, ouid] : accounts) {
            auto known = signOn(device, false);
            ASSERT_TRUE(client.RunUntil([&] { return known->IsDone(); }));
            EXPECT_EQ(accountIn(known), ouid) << device;
        }

        std::map<std::string, Ptr<HttpRequest>> newcomers;
        for (int i = 0; i < 20; i++) {
            const std::string device = std::to_string(round) + "." + std::to_string(i);
            newcomers[device] = signOn(device, true);
        }
        // Done also covers requests that failed. The kill comes after at least 1 finished request
        // in round 0 and 16 of 20 in round 5, so even then some may still be open.
        auto isDone = [](const auto& newcomer) { return newcomer.second->IsDone(); };
        // Later in each round.
        ASSERT_TRUE(client.RunUntil([&] { return std::ranges::count_if(newcomers, isDone) > 3 * round; }));
        server.End(SIGKILL);
        ASSERT_TRUE(client.RunUntil([&] { return std::ranges::all_of(newcomers, isDone); }));
        for (const auto& [device, request] : newcomers) {
            // A request that the kill cut off promises nothing: its account may be in the file or
            // not, so it isn't asked for later.
            if (request->IsSuccess())
                accounts[device] = accountIn(request);
        }
    }
    // The rounds wait for at least 1, 4, 7, 10, 13 and 16 finished requests, 51 together, which
    // leaves room for failed ones. Without this the test would pass with no account to check.
    EXPECT_GT(accounts.size(), 20u);
}

TEST(RealPrograms, BackendWaitsForThePlayerOfAMatchUntilThePlayersAreDeleted) {
    TestClient client;
    // The lock and the log lie beside the folder and not in it, so they outlast its removal below.
    const std::string folder = Files::Join(Files::PersistentFolder(), "server"), lock = folder + ".lock";
    Files::Write(lock, "");
    // The lock belongs to the open file and not to the process. Without O_CLOEXEC the server would
    // inherit it and keep it locked after the close below.
    const int heldByClient = open(lock.c_str(), O_RDONLY | O_CLOEXEC);
    flock(heldByClient, LOCK_SH);
    Program server("localserver", {"--data", folder, "--while-locked", lock}, folder + ".out");
    ASSERT_TRUE(server.WaitFor("The backend listens")) << server.Output();

    std::string token;
    auto post = [&](const std::string& path, const JsonValue& body) {
        auto request = HttpRequest::Send({.Url = "http://127.0.0.1:3000/" + path,
                                          .Method = "POST",
                                          .Headers = {{"Authorization", "Bearer " + token}},
                                          .Body = body.Write()});
        EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); }) && request->IsSuccess()) << path;
        return JsonValue::Parse(request->Body());
    };
    const JsonValue newcomer = JsonValue().Set("deviceId", "mia").Set("createAccount", true);
    token = post("Account/orvoDeviceIdLogin", newcomer)["data"]["token"].AsText();
    const std::string matching = ToString(EndpointType::Matching);
    JsonValue match = post(matching + "/reserve", {});
    match.Set("deckId", 1).Set("matchType", static_cast<int>(MatchType::Solo));
    match.Set("matchMode", static_cast<int>(MatchMode::PracticeBattle));
    post(matching + "/add", match);
    // It begins in the backend's next step.
    ASSERT_TRUE(Eventually([&] { return !post(matching + "/refresh", match)["gameReadyPlayerClient"].IsNull(); }));

    close(heldByClient);
    // The lock is released now, but the match is still going. Passing takes the full second, since
    // the backend has to listen to its end.
    EXPECT_FALSE(Eventually([] { return !DoesBackendListen(); }, 1s)) << "the player may come back";
    std::filesystem::remove_all(folder);
    EXPECT_TRUE(Eventually([] { return !DoesBackendListen(); }, 10s));
}

TEST(RealPrograms, BackendWritesNothingIntoABackupThatIsPutBackMeanwhile) {
    TestClient client;
    const std::string folder = Files::PersistentFolder(), players = Files::Join(folder, "players.db");
    // Once the backup is written into the existing file, which ofstream empties and keeps, and
    // once through Files::Write.
    for (const bool isSameFile : {true, false}) {
        Program server("localserver", {"--data", folder}, Files::Join(folder, "server.out"));
        // Asks the port, because in the second round the shared log already holds the first
        // server's words.
        ASSERT_TRUE(Eventually([] { return DoesBackendListen(); }, 60s)) << server.Output();
        const std::string backup = Files::Read(players).value();
        const JsonValue newcomer = JsonValue().Set("deviceId", isSameFile ? "mia" : "tom").Set("createAccount", true);
        auto signOn = HttpRequest::Send(
            {.Url = "http://127.0.0.1:3000/Account/orvoDeviceIdLogin", .Method = "POST", .Body = newcomer.Write()});
        ASSERT_TRUE(client.RunUntil([&] { return signOn->IsDone(); }) && signOn->IsSuccess());
        if (isSameFile)
            std::ofstream(players, std::ios::binary) << backup;
        else
            Files::Write(players, backup);
        EXPECT_TRUE(Eventually([] { return !DoesBackendListen(); }, 10s)) << server.Output();
        // Compared after the server has stopped listening. EXPECT_TRUE keeps the bytes of both
        // files out of the failure message.
        EXPECT_TRUE(Files::Read(players) == backup);
    }
}

TEST(RealPrograms, LocalServerWithoutContentSaysWhatIsMissing) {
    TestClient preparation;
    const std::string folder = Files::PersistentFolder();
    // The server gets its copy of the environment when it is started, so the variable can be
    // removed right after.
    setenv("CARDCLIENT_CONTENT", "/nowhere", true);
    Program server("localserver", {"--data", folder}, Files::Join(folder, "server.out"));
    unsetenv("CARDCLIENT_CONTENT");
    EXPECT_TRUE(
        server.WaitFor("The backend ends: The game's content is missing. It should be in /nowhere/GameConfiguration/"))
        << server.Output();
}

TEST(RealPrograms, ClientWithoutAGraphicsDriverSaysWhatItNeeds) {
    TestClient preparation;
    const std::string folder = Files::PersistentFolder();
    VirtualScreen screen(Files::Join(folder, "screen.out"));
    // The display would have to draw, and refuses.
    setenv("LIBGL_ALWAYS_INDIRECT", "1", true);
    Program client("client", {"--data", folder}, Files::Join(folder, "client.out"));
    unsetenv("LIBGL_ALWAYS_INDIRECT");
    EXPECT_TRUE(client.WaitFor("The game can't open its window.")) << client.Output();
}

TEST(RealPrograms, NewPlayerComesFromTheFirstQuestionToTheFirstFilm) {
    // Looking for leaks in the libraries of a window takes longer than the way itself. The first test does it
    // without a window.
    setenv("ASAN_OPTIONS", "detect_leaks=0", true);
    // Filled by start, once the guide's folder is there. They are destroyed in reverse, so the
    // client ends first and the screen last.
    std::optional<VirtualScreen> screen;
    std::optional<Program> server, client;
    auto start = [&](TestGame&) {
        std::string folder = Files::Join(Files::PersistentFolder(), "programs");
        Files::MakeFolders(folder);
        screen.emplace(Files::Join(folder, "screen.out"));
        server.emplace("localserver", std::vector<std::string>{"--data", folder}, Files::Join(folder, "server.out"));
        EXPECT_TRUE(server->WaitFor("The backend listens")) << server->Output();
        client.emplace("client", std::vector<std::string>{"--data", folder}, Files::Join(folder, "client.out"));
    };
    // The same questions in this process tell where the controls lie.
    TestGame guide({.IsNew = true, .Prepare = start});
    // The guide leaves the mouse where it pressed, and that place is clicked in the real client.
    // Each press may also take the guide on to its next question, so controls have to be named in
    // the order in which they appear.
    auto placesOf = [&](const std::vector<const char*>& controls) {
        std::vector<Vector2> places;
        for (const char* control : controls) {
            guide.Press(control);
            places.push_back(Mouse::Position());
        }
        return places;
    };
    // Again and again, because what is still on its way in takes no press.
    auto pressUntil = [&](const char* words, const std::vector<Vector2>& places) {
        // Looks for the words before it clicks, so nothing is pressed once they are there. With a
        // second for each look it gives up after about two minutes.
        for (int tries = 0; tries < 120; tries++) {
            if (client->WaitFor(words, 1s))
                return true;
            std::ranges::for_each(places, &VirtualScreen::Click);
        }
        return false;
    };
    ASSERT_TRUE(pressUntil("NewUserEula", placesOf({"_firstTimeSignOnWin/_option2Button"}))) << client->Output();
    ASSERT_TRUE(pressUntil("NewAnonymousAccount", placesOf({"LegalWin/_agreeToggle", "LegalWin/_confirmlBtn"})))
        << client->Output();
    ASSERT_TRUE(client->WaitFor("ENTERED state: IntroOnboardingState")) << client->Output();
    const Vector2 scroll(640, 360);
    ASSERT_TRUE(pressUntil("Preparing video", {scroll})) << client->Output();
    EXPECT_EQ(std::system("xdotool search --class '^Bellward$' >/dev/null"), 0) << "The desktop calls it otherwise.";
    ExpectGoodEnd(*client, *server);
}

// --- ./play ---

namespace {

// What this test has been built with.
std::string OwnBuild() {
    // A path like /x/build/quick/tests gives --quick and any other --checked, so ./play is asked
    // for the kind of build this test is from.
    const std::string path = std::filesystem::read_symlink("/proc/self/exe").string();
    return path.find("/build/quick/") != std::string::npos ? "--quick" : "--checked";
}

}  // namespace

TEST(Play, BackendLeavesItsPortToOthersServesAllClientsAndEndsAfterTheLast) {
    TestClient preparation;
    const std::string folder = Files::PersistentFolder();
    // The Program is made directly in the caller's variable. A copy would hold the same process
    // number and end that process when destroyed.
    auto play = [&](const std::string& name) {
        return Program("./play", {OwnBuild(), "--headless", "--unlocked", "--data", Files::Join(folder, name)},
                       Files::Join(folder, name + ".out"));
    };
    // Each looks first whether something has to be built.
    constexpr auto Patience = 10min;
    constexpr int UsualPort = 3000, NextPort = 23000;
    // Takes calls and never answers.
    std::optional<SocketListener> stranger(std::in_place, "127.0.0.1", UsualPort);
    Program mia = play("mia");
    ASSERT_TRUE(mia.WaitFor("ENTERED state", Patience)) << mia.Output();
    // The usual port is free again, yet tom has to join the backend that already runs. With one of
    // his own, mia's would end with her, and the check after her end would fail.
    stranger.reset();
    Program tom = play("tom");
    ASSERT_TRUE(tom.WaitFor("ENTERED state", Patience)) << tom.Output();
    EXPECT_EQ(mia.End(), 0) << mia.Output();
    EXPECT_TRUE(DoesBackendListen(NextPort));
    EXPECT_EQ(tom.End(), 0) << tom.Output();
    EXPECT_TRUE(Eventually([] { return !DoesBackendListen(NextPort); }, 30s));
}

TEST(Play, SaysAtOnceWhatIsWrong) {
    TestClient preparation;
    const std::string log = Files::Join(Files::PersistentFolder(), "play.out");
    // Without both, even a valid call has to stop for lack of a display, as the last case expects.
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    struct {
        std::string Option, Message;
        int Status;
    } calls[] = {
        {"--help", "--tester ", 0},
        {"--nonsense", "There is no option --nonsense", 2},
        {"--size 12", "12 is no size", 2},
        {"--frames", "--frames needs a value", 2},
        {OwnBuild(), "There is no display", 1},
    };
    for (const auto& call : calls) {
        // The redirection empties the log for each call, so an earlier message can't be taken for
        // this one. The answer is a wait status: an exit with 2 arrives as 512, and WEXITSTATUS
        // brings back the 2.
        const int status = std::system(("./play " + call.Option + " >" + log + " 2>&1").c_str());
        EXPECT_EQ(WEXITSTATUS(status), call.Status) << call.Option;
        EXPECT_NE(Files::Read(log).value_or("").find(call.Message), std::string::npos) << *Files::Read(log);
    }
}
