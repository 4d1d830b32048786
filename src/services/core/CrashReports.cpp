#include "services/core/CrashReports.h"

#include <cxxabi.h>
#include <execinfo.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string_view>
#include <typeinfo>

#include "base/DateTime.h"
#include "base/Files.h"
#include "services/core/SourceControlVersion.h"

namespace {

// Begins each report. Players may keep other texts in the folder.
constexpr std::string_view Mark = "CRASH: ";

// Made beforehand and never destroyed: a crashing process can't allocate, and may be ending already.
struct Prepared {
    std::string Folder;
    std::string Path;
    std::string Heading;
};
const Prepared* prepared = nullptr;

// Only calls functions that are allowed in a signal handler.
void Write(const char* cause, const char* detail) {
    static std::atomic_flag isWritten;
    if (isWritten.test_and_set())
        return;
    mkdir(prepared->Folder.c_str(), 0700);
    const int file = open(prepared->Path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    if (file < 0)
        return;
    for (const char* text : {prepared->Heading.c_str(), cause, detail, "\n"}) {
        if (write(file, text, std::strlen(text)) < 0)
            break;
    }
    std::array<void*, 64> calls;
    backtrace_symbols_fd(calls.data(), backtrace(calls.data(), calls.size()), file);
    close(file);
}

void HandleSignal(int signal) {
    Write("Signal ", sigabbrev_np(signal));
    // The system's own handler is in place again and ends the process.
    raise(signal);
}

[[noreturn]] void HandleTerminate() {
    const std::type_info* thrown = abi::__cxa_current_exception_type();
    Write("Terminated ", thrown ? thrown->name() : "without an exception");
    std::abort();
}

}  // namespace

std::string CrashReports::Folder() {
    return Files::Join(Files::PersistentFolder(), "crashes");
}

std::vector<std::string> CrashReports::Waiting() {
    std::vector<std::string> reports = Files::ListWithoutSubfolders(Folder(), "*.txt");
    std::erase_if(reports, [](const std::string& file) { return !Files::Read(file).value_or("").starts_with(Mark); });
    return reports;
}

void CrashReports::RemoveAll() {
    for (const std::string& report : Waiting())
        Files::Delete(report);
    // Removes the folder only when it is empty, because players may keep other texts in it.
    std::error_code ignored;
    std::filesystem::remove(Folder(), ignored);
}

void CrashReports::WriteOnCrash(const std::string& file) {
    const std::string name = std::to_string(DateTime::UtcNow().ToUnixSeconds()) + ".txt";
    prepared = new Prepared{Folder(), file.empty() ? Files::Join(Folder(), name) : file,
                            std::string(Mark) + SourceControlVersion::GetVersionString() + "\n"};
    // The first call of `backtrace` loads a library, which a crashed process could not do.
    void* call = nullptr;
    backtrace(&call, 1);

    // The handler has a stack of its own, because the usual one may have overflowed.
    static std::array<char, 64 * 1024> spareStack;
    const stack_t stack{.ss_sp = spareStack.data(), .ss_flags = 0, .ss_size = spareStack.size()};
    sigaltstack(&stack, nullptr);
    struct sigaction action = {};
    action.sa_handler = &HandleSignal;
    action.sa_flags = static_cast<int>(SA_RESETHAND | SA_ONSTACK);
    for (int signal : {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT})
        sigaction(signal, &action, nullptr);
    std::set_terminate(&HandleTerminate);
}
