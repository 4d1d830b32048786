#pragma once

#include <string>
#include <thread>
#include <utility>

#include "base/Log.h"

// What the rules write to the log, one line after the other.
class LogLines {
public:
    LogLines()
        : _listener(Log::AddListener([this, rules = std::this_thread::get_id()](const LogEntry& entry) {
              // The connections of an earlier match may still be ending on threads of their own.
              if (std::this_thread::get_id() == rules)
                  _lines += entry.Text + "\n";
          })) {}
    ~LogLines() { Log::RemoveListener(_listener); }
    LogLines(const LogLines&) = delete;

    // Since the last call.
    std::string Take() { return std::exchange(_lines, ""); }

private:
    std::string _lines;
    int _listener;
};
