#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <thread>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "config/GameConfiguration.h"
#include "localserver/ContentDownloads.h"
#include "localserver/PushChannel.h"
#include "localserver/matches/EventRuns.h"

using namespace LocalServer;

// Two backends would take each other's changes back. Held until the end; the one before may still be saving.
static bool LockFolder(const std::string& folder) {
    constexpr int Tries = 100;
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    for (int i = 0; file >= 0 && i < Tries; i++) {
        if (flock(file, LOCK_EX | LOCK_NB) == 0)
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    return false;
}

// Into a folder of their own, where nothing ever replaces them.
static void PutPlayersAside(const std::string& data) {
    int number = 1;
    while (Files::FolderExists(Files::Join(data, "before-" + std::to_string(number))))
        number++;
    const std::string aside = Files::Join(data, "before-" + std::to_string(number));
    Files::MakeFolders(aside);
    for (const char* file : {"players.db", "players.db-wal", "players.db-shm", "state.json"}) {
        const std::string from = Files::Join(data, file);
        if (Files::Exists(from) && !Files::Move(from, Files::Join(aside, file)))
            throw std::runtime_error(from + " cannot be moved to " + aside);
    }
    Log::Info("The backend begins without players. Those of before are in " + aside);
}

// What players have bought was confirmed to them, so a full disk gets some time to be cleared.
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
static bool TakeFromClients(const std::string& lock) {
    static const int file = open(lock.c_str(), O_RDONLY | O_CLOEXEC);
    return flock(file, LOCK_EX | LOCK_NB) == 0;
}

int main(int count, char** arguments) {
    int port = 3000;
    std::string data = Files::Join(Files::PersistentFolder(), "localserver");
    std::string answers;
    double secondsPerDownload = 0;
    std::string event = "table";
    std::string clientsLock;
    bool isBeginningAnew = false;
    for (int i = 1; i < count; i += 2) {
        std::string_view option = arguments[i];
        const char* value = i + 1 < count ? arguments[i + 1] : "";
        if (option == "--begin-anew") {
            isBeginningAnew = true;
            i--;
        } else if (option == "--port" && Text::ToInt(value))
            port = *Text::ToInt(value);
        else if (option == "--data" && *value)
            data = value;
        else if (option == "--answers" && *value)
            answers = value;
        else if (option == "--download-seconds" && Text::ToDouble(value))
            secondsPerDownload = *Text::ToDouble(value);
        else if (option == "--event" && *value)
            event = value;
        else if (option == "--while-locked" && *value)
            clientsLock = value;
        else if (option == "--days-ahead" && Text::ToDouble(value))
            DateTime::AdvanceForTest(TimeSpan::FromDays(*Text::ToDouble(value)));
        else {
            std::fputs(
                "Options: [--port NUMBER] [--data FOLDER] [--answers FOLDER] [--download-seconds NUMBER]\n"
                "         [--event table|lanterns|weekend] [--days-ahead NUMBER] [--begin-anew]\n"
                "         [--while-locked FILE]: ends once no client holds its lock and no match waits for one\n",
                stderr);
            return 2;
        }
    }

    // Waited for below, by this thread only.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    // Passwords and sessions lie in its files.
    umask(077);
    try {
        if (!Files::FolderExists(GameConfiguration::RootPath()))
            throw std::runtime_error("The game's content is missing. It should be in " + GameConfiguration::RootPath());
        Files::MakeFolders(data);
        if (!LockFolder(data))
            throw std::runtime_error("Another backend uses the folder " + data);
        if (isBeginningAnew)
            PutPlayersAside(data);
        HttpServer server({.Port = port});
        LocalBackend backend(server.Handlers, data, answers);
        if (!EventRuns::ChooseKind(backend, event))
            throw std::runtime_error("There is no event of the kind " + event);
        ServeContent(server.Handlers, secondsPerDownload);
        PushChannel channel(server, backend);
        constexpr double SecondsPerStep = 0.02;
        server.Every(SecondsPerStep, [&] { backend.Update(); });
        if (!clientsLock.empty()) {
            server.Every(1, [&] {
                if (!backend.HasMatches() && TakeFromClients(clientsLock))
                    kill(getpid(), SIGTERM);
            });
        }
        server.Start();
        Log::Info("The backend listens at " + server.Url() + " and keeps its players in " +
                  Files::Join(data, "players.db"));
        int signal = 0;
        sigwait(&ends, &signal);
        server.Stop();
        if (!SaveLastChanges(backend))
            throw std::runtime_error("The last changes of the players' state are lost");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The backend ends: %s\n", error.what());
        return 1;
    }
}
