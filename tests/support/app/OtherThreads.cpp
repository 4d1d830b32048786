#include "tests/support/app/OtherThreads.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <string_view>
#include <thread>

using namespace std::chrono_literals;

static constexpr const char* Threads = "/proc/self/task";

void OtherThreads::WaitUntilIdle() {
    auto giveUp = std::chrono::steady_clock::now() + 1s;
    // On a busy machine they wait for a core, and asking often would keep them from it.
    constexpr auto LongestPause = 3'200us;
    for (auto pause = 100us; IsAnyBusy() && std::chrono::steady_clock::now() < giveUp;
         pause = std::min(2 * pause, LongestPause))
        std::this_thread::sleep_for(pause);
}

bool OtherThreads::IsAnyBusy() {
    // The folder has a link for each thread, and two of its own. Of this thread no file is open.
    struct stat folder = {};
    if (stat(Threads, &folder) == 0 && folder.st_nlink != _statusFiles.size() + 3)
        Open();
    for (int file : _statusFiles) {
        char buffer[64];
        ssize_t length = pread(file, buffer, sizeof buffer, 0);
        if (length <= 0) {
            Open();
            return true;
        }
        // "ID (NAME) STATE ..."
        std::string_view status(buffer, static_cast<size_t>(length));
        if (char state = status[status.rfind(')') + 2]; state == 'R' || state == 'D')
            return true;
    }
    return false;
}

void OtherThreads::Open() {
    Close();
    std::error_code ignored;
    for (const auto& thread : std::filesystem::directory_iterator(Threads, ignored)) {
        if (thread.path().filename() == std::to_string(gettid()))
            continue;
        if (int file = open((thread.path() / "stat").c_str(), O_RDONLY | O_CLOEXEC); file >= 0)
            _statusFiles.push_back(file);
    }
}

void OtherThreads::Close() {
    for (int file : std::exchange(_statusFiles, {}))
        close(file);
}
