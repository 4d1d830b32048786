#include <gtest/gtest.h>

#include <iostream>

#include "base/Log.h"

namespace {

// Matches log thousands of lines, which would bury what a failed test says. Only errors are shown.
class ErrorsOnly : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Log::SetConsole(false); }
};

const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorsOnly);
    Log::AddListener([](const LogEntry& entry) {
        if (entry.Level >= LogLevel::Error)
            std::cerr << "The match logged: " << entry.Text << "\n" << entry.Stack;
    });
    return true;
}();

}  // namespace
