#include <csignal>
#include <cstdio>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "localserver/ContentDownloads.h"
#include "localserver/PushChannel.h"

// localserver [--port NUMBER] [--data FOLDER] [--answers FOLDER] [--download-seconds NUMBER]
int main(int count, char** arguments) {
    int port = 3000;
    std::string data = Files::Join(Files::PersistentFolder(), "localserver");
    std::string answers;
    double secondsPerDownload = 0;
    for (int i = 1; i + 1 < count; i += 2) {
        std::string_view option = arguments[i];
        if (option == "--port")
            port = Text::ToInt(arguments[i + 1]).value_or(port);
        else if (option == "--data")
            data = arguments[i + 1];
        else if (option == "--answers")
            answers = arguments[i + 1];
        else if (option == "--download-seconds")
            secondsPerDownload = Text::ToDouble(arguments[i + 1]).value_or(0);
    }

    // Waited for below, by this thread only.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        Files::MakeFolders(data);
        HttpServer server({.Port = port});
        LocalBackend backend(server.Handlers, Files::Join(data, "state.json"), answers);
        ServeContent(server.Handlers, secondsPerDownload);
        PushChannel channel(server, backend);
        constexpr double SecondsPerStep = 0.02;
        server.Every(SecondsPerStep, [&] { backend.Update(); });
        server.Start();
        Log::Info("The backend listens at " + server.Url() + " and keeps its state in " + data);
        int signal = 0;
        sigwait(&ends, &signal);
        server.Stop();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "The backend cannot start: %s\n", error.what());
        return 1;
    }
}
