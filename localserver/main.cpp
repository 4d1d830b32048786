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
    for (int i = 1; i < count; i += 2) {
        std::string_view option = arguments[i];
        const char* value = i + 1 < count ? arguments[i + 1] : "";
        if (option == "--port" && Text::ToInt(value))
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
                "         [--event table|lanterns|weekend] [--days-ahead NUMBER]\n"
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
        HttpServer server({.Port = port});
        LocalBackend backend(server.Handlers, Files::Join(data, "state.json"), answers);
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
        Log::Info("The backend listens at " + server.Url() + " and keeps its state in " + data);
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
