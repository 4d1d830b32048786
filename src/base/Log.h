#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/Enum.h"

ENUM(LogLevel, uint8_t, Log, Warning, Error, Exception);

struct LogEntry {
    LogLevel Level = LogLevel::Log;
    std::string Text;
    // The calls that led to an exception, innermost first, one a line; empty for other entries.
    std::string Stack;
    // Name of the object that the entry is about; may be empty.
    std::string Context;
};

// The client's log. May be called from any thread; texts are written unchanged.
namespace Log {

void Info(std::string text, std::string context = {});
void Warning(std::string text, std::string context = {});
void Error(std::string text, std::string context = {});
void Exception(std::string text, std::string stack = {}, std::string context = {});
// Inside a catch block: logs the exception now being handled.
void CurrentException(std::string context = {});

// Listeners hear every entry, on the thread that wrote it. Lines that a listener writes do not re-enter any listener.
using Listener = std::function<void(const LogEntry&)>;
int AddListener(Listener listener);
// Afterwards no thread is inside the listener any more, unless it removed itself.
void RemoveListener(int token);

// Entries also go to this file; empty = none. What an earlier run wrote there is kept once, as "NAME.before".
void WriteTo(const std::string& path);
// Whether entries also go to the standard error stream. Tests turn that off.
void SetConsole(bool on);

}  // namespace Log
