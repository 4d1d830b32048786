/*
 * Sends each log entry to the console, to a file if one is set, and to the listeners. The public
 * methods build an entry and hand it to Write, which serves the three in that order on the calling
 * thread. One State is shared by all threads: its Guard covers the listeners, the last token and
 * the file, but is not held while listeners run, so they may log or remove themselves. Each
 * listener counts its running calls, which lets RemoveListener wait for them.
 */
#include "base/Log.h"

#include <fcntl.h>
#include <unistd.h>

#include <cxxabi.h>
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <memory>
#include <mutex>
#include <vector>

#include "base/DateTime.h"
#include "base/ThrownStack.h"

namespace {

// Shared between the list in State and each Tell under way, so it outlives its removal until the
// last call is done.
struct Hearer {
    int Token;
    Log::Listener Call;
    std::atomic<int> RunningCalls = 0;
};

struct State {
    std::mutex Guard;
    std::vector<std::shared_ptr<Hearer>> Hearers;
    int LastToken = 0;
    int File = -1;
    // Atomic because Write reads it without the Guard.
    std::atomic<bool> HasConsole = true;
};

// Never destroyed: threads and globals may log until the very end.
State& TheLog() {
    static State& state = *new State;
    return state;
}

// Set while this thread runs listeners. What they log themselves goes to console and file but not
// to listeners again, which would never end.
thread_local bool isInListener = false;

// Gives "level: text [context]" and the stack on the lines below; ordinary entries have no level
// in front.
std::string AsLine(const LogEntry& entry) {
    std::string line;
    if (entry.Level != LogLevel::Log)
        line = ToString(entry.Level) + ": ";
    line += entry.Text;
    if (!entry.Context.empty())
        line += " [" + entry.Context + "]";
    line += '\n';
    if (!entry.Stack.empty())
        line += entry.Stack + '\n';
    return line;
}

// One call for each entry, so that lines of several threads do not mix.
void WriteLine(int file, const std::string& line) {
    // A failed write is let go; reporting it would lead back here.
    [[maybe_unused]] auto written = write(file, line.data(), line.size());
}

void Tell(const LogEntry& entry) {
    std::vector<std::shared_ptr<Hearer>> hearers;
    {
        std::lock_guard lock(TheLog().Guard);
        hearers = TheLog().Hearers;
        // Counted under the Guard, so RemoveListener either takes a listener out before this copy
        // is made or sees the call in its count.
        for (auto& hearer : hearers)
            ++hearer->RunningCalls;
    }
    isInListener = true;
    for (auto& hearer : hearers) {
        try {
            hearer->Call(entry);
        } catch (...) {
            // Logged while `isInListener` is still set, so a listener that throws is not told of
            // its own exception.
            Log::CurrentException("log listener");
        }
        --hearer->RunningCalls;
        hearer->RunningCalls.notify_all();
    }
    isInListener = false;
}

std::string TimeOfLine() {
    DateTime now = DateTime::UtcNow();
    // Cuts off what is below a millisecond.
    now.Ticks -= now.Ticks % (TimeSpan::TicksPerSecond / 1'000);
    return now.ToIsoText() + " ";
}

void Write(LogEntry entry) {
    std::string line = AsLine(entry);
    if (TheLog().HasConsole)
        WriteLine(STDERR_FILENO, line);
    {
        // Held during the write so that WriteTo cannot close the file in the middle. It must be
        // free again before Tell, which locks it too.
        std::lock_guard lock(TheLog().Guard);
        if (TheLog().File >= 0)
            WriteLine(TheLog().File, TimeOfLine() + line);
    }
    if (!isInListener)
        Tell(entry);
}

std::string CurrentTypeName() {
    const std::type_info* type = abi::__cxa_current_exception_type();
    if (!type)
        return "Unknown exception";
    // The answer is allocated with malloc and belongs to the caller, or is null on failure; then
    // the raw name is used, and free does nothing.
    char* readable = abi::__cxa_demangle(type->name(), nullptr, nullptr, nullptr);
    std::string name = readable ? readable : type->name();
    std::free(readable);
    return name;
}

}  // namespace

void Log::Info(std::string text, std::string context) {
    Write({LogLevel::Log, std::move(text), {}, std::move(context)});
}

void Log::Warning(std::string text, std::string context) {
    Write({LogLevel::Warning, std::move(text), {}, std::move(context)});
}

void Log::Error(std::string text, std::string context) {
    Write({LogLevel::Error, std::move(text), {}, std::move(context)});
}

void Log::Exception(std::string text, std::string stack, std::string context) {
    Write({LogLevel::Exception, std::move(text), std::move(stack), std::move(context)});
}

// Call it only while an exception is being handled: without one, `throw;` ends the program.
void Log::CurrentException(std::string context) {
    std::string stack = StackOfCurrentException();
    std::string text = CurrentTypeName();
    try {
        // Thrown again only to learn by its type how to get a message. For other types the name of
        // the type has to do.
        throw;
    } catch (const std::exception& exception) {
        text += std::string(": ") + exception.what();
    } catch (const std::string& message) {
        text += ": " + message;
    } catch (const char* message) {
        text += std::string(": ") + message;
    } catch (...) {
    }
    Exception(std::move(text), std::move(stack), std::move(context));
}

int Log::AddListener(Listener listener) {
    std::lock_guard lock(TheLog().Guard);
    // Tokens count up from 1, so 0 is never one.
    int token = ++TheLog().LastToken;
    auto hearer = std::make_shared<Hearer>();
    hearer->Token = token;
    hearer->Call = std::move(listener);
    TheLog().Hearers.push_back(std::move(hearer));
    return token;
}

// An unknown token is ignored. Otherwise no call of the listener is running once this returns,
// unless it was called from within a listener. The caller must not hold a lock that the listener
// needs, or both wait forever.
void Log::RemoveListener(int token) {
    std::shared_ptr<Hearer> removed;
    {
        std::lock_guard lock(TheLog().Guard);
        auto& hearers = TheLog().Hearers;
        auto place = std::ranges::find(hearers, token, [](const auto& hearer) { return hearer->Token; });
        if (place == hearers.end())
            return;
        removed = *place;
        hearers.erase(place);
    }
    // Waiting here could mean waiting for the very call this thread is in.
    if (isInListener)
        return;
    // No new calls can start after the removal, so the count only falls. It is read again after
    // each wake, as it may have gone from 2 to 1.
    while (int running = removed->RunningCalls)
        removed->RunningCalls.wait(running);
}

// An empty path ends logging to a file. An existing file is kept as ".before", replacing an
// earlier one; if there is none, the rename fails without harm.
void Log::WriteTo(const std::string& path) {
    int file = -1;
    if (!path.empty()) {
        rename(path.c_str(), (path + ".before").c_str());
        file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
        // Must come before the Guard is locked, since Write locks it too. The former file is still
        // set and gets this warning as well.
        if (file < 0)
            Warning("The log file " + path + " cannot be written; the log goes to the console only.");
    }
    {
        std::lock_guard lock(TheLog().Guard);
        // After the swap `file` is the former one. Write uses the file only under the Guard, so
        // nobody writes to it any more when it is closed.
        std::swap(file, TheLog().File);
    }
    if (file >= 0)
        close(file);
}

void Log::SetConsole(bool on) {
    TheLog().HasConsole = on;
}
