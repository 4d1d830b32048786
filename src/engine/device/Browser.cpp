#include "engine/device/Browser.h"

#include <algorithm>
#include <vector>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "base/ClassWide.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/net/Url.h"

namespace {

struct Opening {
    pid_t Opener;
    std::string Address;
};
ClassWide<std::vector<Opening>> openings;
ClassWide<std::string> lastAddress;

void ReportNoAnswer(const std::string& address) {
    Log::Warning("No browser opens " + address);
    Browser::OnNoAnswer()(address);
}

// The desktop's opener ends as soon as a browser has taken the address, or with an error.
void HearFromOpeners() {
    std::vector<std::string> failed;
    std::erase_if(*openings, [&](const Opening& opening) {
        int status = 0;
        const bool hasEnded = waitpid(opening.Opener, &status, WNOHANG) != 0;
        if (hasEnded && status != 0)
            failed.push_back(opening.Address);
        return hasEnded;
    });
    std::ranges::for_each(failed, &ReportNoAnswer);
}

const FrameSystem hearsFromOpeners(FrameStep::EndOfFrame, &HearFromOpeners);

}  // namespace

static bool IsWebAddress(const std::string& address) {
    std::string start = Text::ToLower(std::string_view(address).substr(0, 8));
    bool isPlain =
        std::all_of(address.begin(), address.end(), [](char letter) { return letter > ' ' && letter != 0x7F; });
    return isPlain && (start.starts_with("http://") || start.starts_with("https://"));
}

static void Launch(const std::string& address) {
    *lastAddress = address;
    if (Engine::Options().IsHeadless)
        return;
    // No shell is involved. By the variable that is left out, the mixer would call the browser by the game's name. In
    // the game's session, it would end by Ctrl+C in the game's terminal.
    std::string words[] = {"setsid", "env", "-u", "PULSE_PROP_OVERRIDE_application.name", "xdg-open", address};
    char* const arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(),
                               words[4].data(), words[5].data(), nullptr};
    // A browser may run on long after the client. With the client's files it would keep their locks.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t opener = 0;
    const bool isRunning = posix_spawnp(&opener, arguments[0], &actions, nullptr, arguments, environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    if (isRunning)
        openings->push_back({opener, address});
    else
        ReportNoAnswer(address);
}

bool Browser::Open(const std::string& link) {
    const std::string address = Url::ToBackend(link);
    if (!IsWebAddress(address)) {
        Log::Error("This is no web address and is not opened: " + address);
        return false;
    }
    Launch(address);
    return true;
}

void Browser::OpenStorePage(const std::string& application) {
    Launch("market://details?id=" + application);
}

Event<const std::string&>& Browser::OnNoAnswer() {
    static ClassWide<Event<const std::string&>> event;
    return *event;
}

const std::string& Browser::LastAddress() {
    return *lastAddress;
}
