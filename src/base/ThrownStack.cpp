#include "base/ThrownStack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <sys/mman.h>

#include <algorithm>
#include <array>
#include <cinttypes>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <string_view>
#include <typeinfo>

// The compiler brings libbacktrace, but keeps its header to itself.
extern "C" {
struct backtrace_state;
using ErrorCallback = void (*)(void* data, const char* message, int number);
backtrace_state* backtrace_create_state(const char* program, int threaded, ErrorCallback error, void* data);
int backtrace_simple(backtrace_state* state, int skip, int (*call)(void* data, uintptr_t address), ErrorCallback error,
                     void* data);
int backtrace_pcinfo(backtrace_state* state, uintptr_t address,
                     int (*call)(void* data, uintptr_t address, const char* file, int line, const char* function),
                     ErrorCallback error, void* data);
int backtrace_syminfo(backtrace_state* state, uintptr_t address,
                      void (*call)(void* data, uintptr_t address, const char* name, uintptr_t value, uintptr_t size),
                      ErrorCallback error, void* data);
// From the linker.
extern const char __executable_start, _end;
}

namespace {

struct Throw {
    void* Thrown = nullptr;
    size_t Depth = 0;
    std::array<uintptr_t, 24> Calls;
};

// A few are kept, so that an exception of a worker can still be explained where its result is awaited.
struct LatestThrows {
    std::mutex Guard;
    std::array<Throw, 16> Throws;
    size_t Next = 0;
};

LatestThrows& TheThrows() {
    static LatestThrows& throws = *new LatestThrows;
    return throws;
}

void IgnoreError(void*, const char*, int) {}

backtrace_state* BacktraceState() {
    static backtrace_state* state = backtrace_create_state(nullptr, true, IgnoreError, nullptr);
    return state;
}

// Never inline, because it leaves out itself and its caller.
[[gnu::noinline]] void Remember(void* thrown) {
    Throw entry{.Thrown = thrown};
    auto add = [](void* data, uintptr_t address) {
        auto& to = *static_cast<Throw*>(data);
        to.Calls[to.Depth++] = address;
        return static_cast<int>(to.Depth == to.Calls.size());
    };
    backtrace_simple(BacktraceState(), 2, add, IgnoreError, &entry);

    LatestThrows& latest = TheThrows();
    std::lock_guard lock(latest.Guard);
    latest.Throws[latest.Next++ % latest.Throws.size()] = entry;
}

Throw Find(const void* thrown) {
    LatestThrows& latest = TheThrows();
    std::lock_guard lock(latest.Guard);
    // Newest first: memory of exceptions is used again.
    for (size_t age = 1; age <= std::min(latest.Next, latest.Throws.size()); age++) {
        const Throw& entry = latest.Throws[(latest.Next - age) % latest.Throws.size()];
        if (entry.Thrown == thrown)
            return entry;
    }
    return {};
}

constexpr std::string_view Here = __FILE__;
// Empty when the compiler was given paths from the project's root, as the compiler cache does.
constexpr std::string_view ProjectRoot = Here.substr(0, Here.rfind("src/base/"));

void AddLine(std::string& stack, std::string_view file, int line, const char* function) {
    // What goes on inside the standard library explains nothing.
    if (file.starts_with("/usr/"))
        return;
    for (std::string_view start : {std::string_view("./"), ProjectRoot}) {
        if (file.starts_with(start))
            file.remove_prefix(start.size());
    }
    char* readable = abi::__cxa_demangle(function, nullptr, nullptr, nullptr);
    stack += stack.empty() ? "  at " : "\n  at ";
    stack += readable ? readable : function;
    std::free(readable);
    if (!file.empty())
        stack.append(" (").append(file).append(":").append(std::to_string(line)).append(")");
}

void Describe(std::string& stack, uintptr_t address) {
    // Several calls for one address when some were inlined.
    auto addCall = [](void* data, uintptr_t pc, const char* file, int line, const char* function) {
        // With line numbers alone, a function that nothing was inlined into has its name only among the symbols.
        auto takeName = [](void* to, uintptr_t, const char* name, uintptr_t, uintptr_t) {
            *static_cast<const char**>(to) = name;
        };
        if (!function)
            backtrace_syminfo(BacktraceState(), pc, takeName, IgnoreError, &function);
        if (function)
            AddLine(*static_cast<std::string*>(data), file ? file : "", line, function);
        return 0;
    };
    backtrace_pcinfo(BacktraceState(), address, addCall, IgnoreError, &stack);
}

// The information stays mapped, and is read from the program's file again when a stack needs it.
void FreeDebugInformation() {
    std::error_code error;
    const std::string program = std::filesystem::read_symlink("/proc/self/exe", error);
    std::ifstream maps("/proc/self/maps");
    for (std::string line; !program.empty() && std::getline(maps, line);) {
        uintptr_t begin = 0, end = 0;
        if (!line.ends_with(program) || std::sscanf(line.c_str(), "%" SCNxPTR "-%" SCNxPTR, &begin, &end) != 2)
            continue;
        // The running code and its data are no copies of the file.
        if (end <= reinterpret_cast<uintptr_t>(&__executable_start) || begin >= reinterpret_cast<uintptr_t>(&_end))
            madvise(reinterpret_cast<void*>(begin), end - begin, MADV_DONTNEED);
    }
}

}  // namespace

std::string StackOfCurrentException() {
    // An exception_ptr holds nothing but the address of what was thrown.
    std::exception_ptr current = std::current_exception();
    void* thrown;
    static_assert(sizeof current == sizeof thrown);
    std::memcpy(&thrown, &current, sizeof thrown);

    std::string stack;
    Throw entry = Find(thrown);
    for (size_t i = 0; i < entry.Depth; i++)
        Describe(stack, entry.Calls[i]);
    return stack;
}

void ReadSymbolsAhead() {
    std::string ignored;
    Describe(ignored, reinterpret_cast<uintptr_t>(&ReadSymbolsAhead));
    FreeDebugInformation();
}

// Stands in front of the function that the compiler calls for each `throw`: afterwards the stack is gone.
extern "C" void __cxa_throw(void* thrown, std::type_info* type, void (*destroy)(void*)) {
    using Function = __attribute__((noreturn)) void (*)(void*, std::type_info*, void (*)(void*));
    static const auto next = reinterpret_cast<Function>(dlsym(RTLD_NEXT, "__cxa_throw"));
    Remember(thrown);
    next(thrown, type, destroy);
}
