#pragma once

#include <mutex>
#include <string>
#include <utility>

#include "base/Log.h"

// What the rules write to the log, one line after the other.
class LogLines {
public:
    LogLines()
        : _listener(Log::AddListener([this](const LogEntry& entry) {
              std::lock_guard lock(_guard);
              _lines += entry.Text + "\n";
          })) {}
    ~LogLines() { Log::RemoveListener(_listener); }
    LogLines(const LogLines&) = delete;

    // Since the last call.
    std::string Take() {
        std::lock_guard lock(_guard);
        return std::exchange(_lines, "");
    }

private:
    // Threads of connections write, too.
    std::mutex _guard;
    std::string _lines;
    int _listener;
};
