#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"

// The client as tests see it: without window, sound or network, one frame after another. Clocks only move with it.
// Each test begins with an empty scene, an empty persistent folder and all class-wide values as new. An error that the
// client logs fails the test unless the test has taken it.
class TestClient {
public:
    explicit TestClient(EngineOptions options = {});
    TestClient(const TestClient&) = delete;
    ~TestClient();

    static constexpr double FrameTime = 1 / 60.0;
    void Step(double seconds = FrameTime);
    // Frame after frame, until so much time has passed.
    void Run(double seconds);
    // All clocks, dates too, without a frame.
    void SetClocksForward(double seconds);

    // All lines so far.
    std::vector<LogEntry> LogLines() const;
    bool HasLogged(std::string_view text) const;
    // Errors and exceptions since the last call.
    std::vector<std::string> TakeErrors();

    // A component on an active object of its own.
    template <class T>
    Ref<T> Add(std::string name = "Test", SceneObject* parent = nullptr) {
        return SceneObject::Make(std::move(name), parent)->AddComponent<T>();
    }

private:
    mutable std::mutex _logAccess;
    std::vector<LogEntry> _log;
    size_t _errorsTakenUpTo = 0;
    int _logListener = 0;
    std::string _folder;
};
