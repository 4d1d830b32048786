#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <optional>
#include <span>
#include <system_error>
#include <thread>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "config/GameConfiguration.h"
#include "localserver/ContentDownloads.h"
#include "localserver/Database.h"
#include "localserver/PushChannel.h"
#include "localserver/matches/EventRuns.h"
#include "services/core/CrashReports.h"

using namespace LocalServer;

// Two backends in one folder would undo each other's changes. The lock is held until the end; an earlier backend may
// still be saving.
static bool LockFolder(const std::string& folder) {
    constexpr int Tries = 100;
    // A file of its own, because network disks keep the lock of a folder to one computer.
    const std::string lock = Files::Join(folder, "backend.lock");
    const int file = open(lock.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0)
        throw std::runtime_error(lock + " cannot be written: " + std::generic_category().message(errno));
    for (int i = 0; i < Tries; i++) {
        if (flock(file, LOCK_EX | LOCK_NB) == 0)
            return true;
        if (errno != EWOULDBLOCK && errno != EINTR) {
            Log::Warning("There are no file locks in " + folder + ". Start no second backend for it.");
            Database::WorkWithoutLocks();
            return true;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    return false;
}

// Moves the players' files into a new folder beside, where no later call replaces them.
static void PutPlayersAside(const std::string& data) {
    int number = 1;
    while (Files::FolderExists(Files::Join(data, "before-" + std::to_string(number))))
        number++;
    const std::string aside = Files::Join(data, "before-" + std::to_string(number));
    Files::MakeFolders(aside);
    for (const char* file : {"players.db", "players.db-journal", "players.db-wal", "players.db-shm", "state.json"}) {
        const std::string from = Files::Join(data, file);
        if (Files::Exists(from) && !Files::Move(from, Files::Join(aside, file)))
            throw std::runtime_error(from + " cannot be moved to " + aside);
    }
    Log::Info("The backend begins without players. Those of before are in " + aside);
}

// Players were told that their purchases have worked, so with a full disk the backend waits for room before it ends.
static bool SaveLastChanges(LocalBackend& backend) {
    constexpr int Tries = 20;
    for (int i = 0; i < Tries; i++) {
        if (backend.SaveChanges())
            return true;
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
    return backend.SaveChanges();
}

// Clients share the lock of a file while they run. Once it is taken here, new ones wait until this backend has ended.
static void EndAfterClients(HttpServer& server, const LocalBackend& backend, const std::string& lock,
                            const std::string& players) {
    const int file = open(lock.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        throw std::runtime_error("The lock of the clients cannot be read: " + lock);
    // Less than a new client needs until it holds the lock.
    constexpr double SecondsBetweenLooks = 0.25;
    server.Every(SecondsBetweenLooks, [&backend, file, players] {
        // Whoever deletes the players begins anew, and nobody comes back to their matches.
        const bool isAwaited = backend.HasMatches() && Files::Exists(players);
        if (!isAwaited && flock(file, LOCK_EX | LOCK_NB) == 0)
            kill(getpid(), SIGTERM);
    });
}

namespace {

struct Options {
    int Port = 3000;
    std::string Data = Files::Join(Files::PersistentFolder(), "localserver");
    std::string Answers;
    double SecondsPerDownload = 0;
    double DaysAhead = 0;
    std::string Event;
    std::string ClientsLock;
    bool BeginsAnew = false;
};

}  // namespace

// None when one of them is unknown or lacks its value.
static std::optional<Options> ReadOptions(std::span<char*> arguments) {
    Options options;
    for (size_t i = 1; i < arguments.size(); i++) {
        const std::string_view name = arguments[i];
        if (name == "--begin-anew") {
            options.BeginsAnew = true;
            continue;
        }
        const std::string value = ++i < arguments.size() ? arguments[i] : "";
        if (name == "--port" && Text::ToInt(value))
            options.Port = *Text::ToInt(value);
        else if (name == "--data" && !value.empty())
            options.Data = value;
        else if (name == "--answers" && !value.empty())
            options.Answers = value;
        else if (name == "--download-seconds" && Text::ToDouble(value))
            options.SecondsPerDownload = *Text::ToDouble(value);
        else if (name == "--event" && !value.empty())
            options.Event = value;
        else if (name == "--while-locked" && !value.empty())
            options.ClientsLock = value;
        else if (name == "--days-ahead" && Text::ToDouble(value))
            options.DaysAhead = *Text::ToDouble(value);
        else
            return std::nullopt;
    }
    return options;
}

// Runs the backend until one of these signals comes.
static void Serve(const Options& options, const sigset_t& ends) {
    if (!Files::FolderExists(GameConfiguration::RootPath()))
        throw std::runtime_error("The game's content is missing. It should be in " + GameConfiguration::RootPath());
    Files::MakeFolders(options.Data);
    if (!LockFolder(options.Data))
        throw std::runtime_error("Another backend uses the folder " + options.Data + ", maybe on another computer");
    if (options.BeginsAnew)
        PutPlayersAside(options.Data);
    Database::EndWhenReplaced();
    HttpServer server({.Port = options.Port, .MostBodyBytes = LocalBackend::MostRequestBytes});
    LocalBackend backend(server.Handlers, options.Data, options.Answers);
    if (!EventRuns::ChooseKind(backend, options.Event))
        throw std::runtime_error("There is no event of the kind " + options.Event);
    ServeContent(server.Handlers, options.SecondsPerDownload);
    PushChannel channel(server, backend);
    constexpr double SecondsPerStep = 0.02;
    server.Every(SecondsPerStep, [&] { backend.Update(); });
    const std::string players = Files::Join(options.Data, "players.db");
    if (!options.ClientsLock.empty())
        EndAfterClients(server, backend, options.ClientsLock, players);
    server.Start();
    Log::Info("The backend listens at " + server.Url() + " and keeps its players in " + players);
    int signal = 0;
    sigwait(&ends, &signal);
    server.Stop();
    if (!SaveLastChanges(backend))
        throw std::runtime_error("The last changes of the players' state are lost");
}

int main(int count, char** arguments) {
    const std::optional<Options> options = ReadOptions({arguments, static_cast<size_t>(count)});
    if (!options) {
        std::fputs(
            "Options: [--port NUMBER] [--data FOLDER] [--answers FOLDER] [--download-seconds NUMBER]\n"
            "         [--event table|lanterns|weekend] [--days-ahead NUMBER] [--begin-anew]\n"
            "         [--while-locked FILE]: ends once no client holds its lock and no match waits for one\n",
            stderr);
        return 2;
    }
    DateTime::AdvanceForTest(TimeSpan::FromDays(options->DaysAhead));

    // Blocked before any other thread starts, so that only this one waits for them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    // Passwords and sessions lie in its files.
    umask(077);
    CrashReports::WriteOnCrash("/dev/stderr");
    try {
        Serve(*options, ends);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The backend ends: %s\n", error.what());
        return 1;
    }
}
