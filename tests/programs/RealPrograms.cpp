#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Preferences.h"
#include "base/Text.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "tests/support/engine/TestClient.h"
#include "tests/support/localserver/BackendCalls.h"

using namespace std::chrono_literals;

namespace {

// A program of this build, with its output in a file.
class Program {
public:
    Program(const std::string& name, std::vector<std::string> options, std::string log) : _log(std::move(log)) {
        options.insert(options.begin(), std::filesystem::read_symlink("/proc/self/exe").replace_filename(name));
        std::vector<char*> arguments;
        for (std::string& option : options)
            arguments.push_back(option.data());
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, _log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        EXPECT_EQ(posix_spawn(&_process, arguments[0], &files, nullptr, arguments.data(), environ), 0) << name;
        posix_spawn_file_actions_destroy(&files);
    }
    ~Program() { End(); }

    bool WaitFor(std::string_view words) const {
        auto giveUp = std::chrono::steady_clock::now() + 60s;
        while (Output().find(words) == std::string::npos) {
            if (std::chrono::steady_clock::now() > giveUp)
                return false;
            std::this_thread::sleep_for(50ms);
        }
        return true;
    }
    // As by Control-C. Answers its status.
    int End() {
        int status = -1;
        if (pid_t process = std::exchange(_process, 0)) {
            kill(process, SIGINT);
            waitpid(process, &status, 0);
        }
        return status;
    }
    std::string Output() const { return Files::Read(_log).value_or(""); }

private:
    std::string _log;
    pid_t _process = 0;
};

}  // namespace

TEST(RealPrograms, ClientSignsOnAtTheLocalServerAndReachesTheMenu) {
    // Only for its folder, in which the device of a known player is prepared.
    TestClient preparation;
    std::string folder = Files::PersistentFolder();
    HttpHandlers handlers;
    LocalServer::LocalBackend backend(handlers, Files::Join(folder, "state.json"));
    std::string ouid = BackendCalls::AddPlayer(backend, "Mia");
    backend.ChangeState("devices").Set(OrvoAuthUtilities::GetDeviceId(), ouid);
    BackendCalls::AsOperator(backend, "grant", JsonValue().Set("unlocked", true));
    Preferences::SaveNow();

    Program server("localserver", {"--data", folder}, Files::Join(folder, "server.out"));
    ASSERT_TRUE(server.WaitFor("The backend listens")) << server.Output();
    Program client("client", {"--headless", "--data", folder}, Files::Join(folder, "client.out"));
    EXPECT_TRUE(client.WaitFor("ENTERED state: MainMenu")) << client.Output();
    // The menu's first checks ask the backend.
    std::this_thread::sleep_for(2s);
    EXPECT_EQ(client.End(), 0) << client.Output();
    EXPECT_EQ(server.End(), 0) << server.Output();

    for (const std::string& line : Text::Split(client.Output() + server.Output(), '\n'))
        EXPECT_FALSE(line.starts_with("Error: ") || line.starts_with("Exception: ")) << line;
}
