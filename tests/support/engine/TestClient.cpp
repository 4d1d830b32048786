#include "tests/support/engine/TestClient.h"

#include <cmath>
#include <filesystem>

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Preferences.h"
#include "base/Random.h"
#include "base/Stopwatch.h"

TestClient::TestClient(EngineOptions options) {
    ClassWideBase::ResetAll();
    MonotonicClock::StandStillForTest();
    _folder = Files::Join(std::filesystem::temp_directory_path().string(), "client-" + Random::Guid());
    Files::MakeFolders(_folder);
    Files::SetPersistentFolder(_folder);
    Preferences::Reload();

    Log::SetConsole(false);
    _logListener = Log::AddListener([this](const LogEntry& entry) {
        std::lock_guard lock(_logAccess);
        _log.push_back(entry);
    });
    options.IsHeadless = true;
    Engine::Start(options);
}

TestClient::~TestClient() {
    Engine::End();
    Log::RemoveListener(_logListener);
    for (const std::string& error : TakeErrors())
        ADD_FAILURE() << "The client logged: " << error;
    ClassWideBase::ResetAll();
    Files::DeleteFolder(_folder);
}

void TestClient::Step(double seconds) {
    SetClocksForward(seconds);
    Engine::Step(seconds);
}

void TestClient::Run(double seconds) {
    auto frames = std::llround(std::ceil(seconds / FrameTime - 1e-6));
    for (long long i = 0; i < frames; i++)
        Step();
}

void TestClient::SetClocksForward(double seconds) {
    MonotonicClock::AdvanceForTest(std::chrono::nanoseconds(std::llround(seconds * 1e9)));
    DateTime::AdvanceForTest(TimeSpan::FromSeconds(seconds));
}

std::vector<LogEntry> TestClient::LogLines() const {
    std::lock_guard lock(_logAccess);
    return _log;
}

bool TestClient::HasLogged(std::string_view text) const {
    std::lock_guard lock(_logAccess);
    for (const LogEntry& entry : _log) {
        if (entry.Text.find(text) != std::string::npos)
            return true;
    }
    return false;
}

std::vector<std::string> TestClient::TakeErrors() {
    std::lock_guard lock(_logAccess);
    std::vector<std::string> errors;
    for (; _errorsTakenUpTo < _log.size(); _errorsTakenUpTo++) {
        const LogEntry& entry = _log[_errorsTakenUpTo];
        if (entry.Level >= LogLevel::Error)
            errors.push_back(entry.Text);
    }
    return errors;
}
