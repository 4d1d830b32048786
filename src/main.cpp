#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

#include <cerrno>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <limits>
#include <string_view>
#include <thread>

#include "app/Neighbours.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/ThrownStack.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ContentSource.h"
#include "engine/device/DesktopNotice.h"
#include "engine/device/Device.h"
#include "engine/draw/QualityLevels.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"
#include "services/core/CrashReports.h"
#include "services/core/auth/OrvoAuthUtilities.h"
#include "ui/ContentStart.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

namespace {

constexpr const char* FirstScene = "MainMenu";

struct CommandLine {
    EngineOptions Options;
    int64_t Frames = std::numeric_limits<int64_t>::max();
    std::string Screenshot;
    std::string DataFolder;
    std::string Scene = FirstScene;
    bool TellsDevice = false;
};

template <class Number>
bool Read(std::string_view text, Number& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && number > 0;
}

bool ReadSize(std::string_view text, EngineOptions& options) {
    size_t cross = text.find('x');
    options.KeepsSize = true;
    return cross != std::string_view::npos && Read(text.substr(0, cross), options.Width) &&
           Read(text.substr(cross + 1), options.Height);
}

bool SetPlatform(std::string_view name) {
    auto kind = ParseEnum<PlatformKind>(name, true);
    if (kind)
        Device::SetPlatform(*kind);
    return kind.has_value();
}

bool Parse(int argc, char** argv, CommandLine& line) {
    for (int i = 1; i < argc; i++) {
        std::string_view option = argv[i];
        if (option == "--headless") {
            line.Options.IsHeadless = true;
            continue;
        }
        if (option == "--tell-device") {
            line.TellsDevice = true;
            continue;
        }
        if (++i == argc)
            return false;
        std::string_view value = argv[i];
        if (option == "--data")
            line.DataFolder = value;
        else if (option == "--content")
            ContentSource::AlsoLookIn(std::string(value));
        else if (option == "--scene")
            line.Scene = value;
        else if (option == "--screenshot")
            line.Screenshot = value;
        else if (!(option == "--frames" && Read(value, line.Frames)) &&
                 !(option == "--size" && ReadSize(value, line.Options)) &&
                 !(option == "--platform" && SetPlatform(value)))
            return false;
    }
    return true;
}

volatile std::sig_atomic_t endIsAsked = 0;
const FrameSystem endsWhenAsked(FrameStep::Input, [] {
    if (endIsAsked)
        Engine::Quit();
});

// The client still says good-bye to its backend and saves. Asked a second time it ends at once, but a terminal that
// closes always sends two signals.
void EndOnSignals() {
    struct sigaction end = {};
    end.sa_handler = [](int) { endIsAsked = 1; };
    sigaction(SIGHUP, &end, nullptr);
    end.sa_flags = static_cast<int>(SA_RESETHAND);
    for (int signal : {SIGINT, SIGTERM})
        sigaction(signal, &end, nullptr);
}

// Else the desktop calls the game by its file's name: among the windows, in the mixer, and where it says who keeps the
// screen awake. Read by SDL and the sound server's library.
void TellName() {
    for (const char* variable : {"SDL_VIDEO_X11_WMCLASS", "SDL_APP_NAME", "PULSE_PROP_OVERRIDE_application.name"})
        setenv(variable, WindowSettings().Title.c_str(), false);
}

// Two clients of one player would take the account from each other without end. The lock is held until the end; the
// client before may still be saving.
bool ClaimFolder() {
    constexpr int Tries = 30;
    Files::MakeFolders(Files::PersistentFolder());
    const std::string lock = Files::Join(Files::PersistentFolder(), "client.lock");
    const int file = open(lock.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    for (int i = 0; i < Tries; i++) {
        // Not all disks have locks.
        if (file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || (errno != EWOULDBLOCK && errno != EINTR))
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return false;
}

// For a client that can't start.
void Tell(const char* key, bool isHeadless, const std::string& detail = "") {
    SettingsData settings;
    settings.LoadFromPrefs();
    LocalizationManager::Initialize(settings.CurrentLanguage);
    const std::string text = Localized(key) + detail;
    std::fprintf(stderr, "%s\n", text.c_str());
    if (!isHeadless)
        DesktopNotice::Show(WindowSettings().Title, text);
}

int EndWithoutPicture() {
    // The notice waits for the player, and no frame hears signals any more.
    for (int signal : {SIGHUP, SIGINT, SIGTERM})
        std::signal(signal, SIG_DFL);
    Tell("start.needsDisplay", false, "\n" + Window::Fault());
    Engine::End();
    return EXIT_FAILURE;
}

// Screenshots show the menu, or what the player is asked on the way there.
void SkipStart() {
    constexpr double LongestStart = 60;
    constexpr int FramesBetweenLooks = 10;
    constexpr int FramesToAppear = 40;
    auto isMenuThere = [] { return SettingsManager::Instance() && SettingsManager::Instance()->HasGameLoaded; };
    auto isAsked = [] {
        auto windows = WinManager::Instance();
        return windows && (windows->PopupCount() > 0 || windows->VisibleQuorrinWinCount() > 0);
    };
    while (!isMenuThere() && !isAsked() && GameTime::RealSinceStart() < LongestStart && !Engine::HasEnded())
        Engine::Run(FramesBetweenLooks);
    Engine::Run(FramesToAppear);
}

}  // namespace

int main(int argc, char** argv) {
    CommandLine line;
    if (!Parse(argc, argv, line)) {
        std::fputs(
            "Options: [--headless] [--frames N] [--scene NAME] [--content FOLDER] [--data FOLDER] "
            "[--screenshot FILE] [--size WIDTHxHEIGHT] [--platform desktop|mobile|console]\n"
            "--tell-device: only says by which id the backend knows this player\n",
            stderr);
        return 2;
    }
    TellName();
    // Whoever reads the device id can sign on as this player.
    umask(077);
    if (!line.DataFolder.empty())
        Files::SetPersistentFolder(line.DataFolder);
    if (line.TellsDevice) {
        Files::MakeFolders(Files::PersistentFolder());
        return std::puts(OrvoAuthUtilities::GetDeviceId().c_str()) < 0;
    }
    if (!ClaimFolder()) {
        Tell("start.isOpenAlready", line.Options.IsHeadless);
        return EXIT_FAILURE;
    }
    Log::WriteTo(Files::Join(Files::PersistentFolder(), "client.log"));

    InstallNeighbours();
    CrashReports::WriteOnCrash();
    line.Options.DrawsInMemory = !line.Screenshot.empty();
    Engine::Start(line.Options);
    if (!line.Options.IsHeadless && !Window::IsOpen())
        return EndWithoutPicture();
    if (auto icon = Window::IsOpen() ? AssetCache::Load<Texture>("UI/Title/WindowIcon") : nullptr)
        Window::SetIcon(icon->ReadPicture());
    EndOnSignals();
    std::thread(ReadSymbolsAhead).detach();
    Scenes::Load(line.Scene);
    // Until the settings say otherwise: there is nothing yet that would look better.
    if (line.Scene == FirstScene)
        QualityLevels::Set(0);
    else
        SceneObject::Make("ContentStart")->AddComponent<ContentStart>();
    if (!line.Screenshot.empty() && line.Scene == FirstScene)
        SkipStart();
    Engine::Run(line.Frames);
    // The graphics device was lost for good.
    if (!line.Options.IsHeadless && !Window::Fault().empty())
        return EndWithoutPicture();
    bool succeeds = line.Screenshot.empty() || Engine::SaveScreenshot(line.Screenshot);
    Engine::End();
    return succeeds ? EXIT_SUCCESS : EXIT_FAILURE;
}
