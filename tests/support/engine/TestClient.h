#pragma once

#include <cstdlib>
#include <functional>
#include <initializer_list>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/input/InputEvents.h"

// The client as tests see it: without window, sound or network, one frame after another. Clocks only move with it.
// Each test begins with an empty scene, an empty persistent folder and all class-wide values as new. An error that the
// client logs fails the test unless the test has taken it.
class TestClient {
public:
    explicit TestClient(EngineOptions options = {});
    TestClient(const TestClient&) = delete;
    ~TestClient();

    // FPS=30 shows a slow device, in half the time.
    static inline const double FrameTime = 1.0 / (std::getenv("FPS") ? std::atoi(std::getenv("FPS")) : 60);
    void Step(double seconds = FrameTime);
    // Frame after frame, until so much time has passed.
    void Run(double seconds);
    // Frame after frame, while something outside the client, such as a server on loopback, does its part. False when
    // that takes more than 10 seconds.
    bool RunUntil(const std::function<bool()>& isSo);
    // All clocks, dates too, without a frame.
    void SetClocksForward(double seconds);

    // All lines so far.
    std::vector<LogEntry> LogLines() const;
    bool HasLogged(std::string_view text) const;
    // Errors and exceptions since the last call.
    std::vector<std::string> TakeErrors();

    // The player's hands. Positions are pixels from the lower left; whatever takes a position also takes an object, for
    // its middle. Each call is one frame, and a click is one, too.
    struct Place {
        Place(Vector2 position) : Position(position) {}
        Place(const Ref<SceneObject>& object);
        template <class T>
            requires std::is_base_of_v<Component, T>
        Place(const Ref<T>& component) : Place(Ref<SceneObject>(&component->Object())) {}
        Vector2 Position;
    };
    void MoveMouse(const Place& to);
    void PressMouse(const Place& at, MouseButton button = MouseButton::Left);
    void ReleaseMouse(const Place& at, MouseButton button = MouseButton::Left);
    void Click(const Place& at, MouseButton button = MouseButton::Left);
    // Several frames from the press to the release.
    void Drag(const Place& from, const Place& to);
    void Turn(const Place& at, Vector2 notches);
    void Touch(const Place& at, TouchPhase phase, int finger = 0);
    void Tap(const Place& at, int finger = 0);
    void PressKey(Key key, std::initializer_list<Key> held = {});
    void Type(std::string text);

    // What a label, or the first one below an object, shows; the object is found anywhere below `window`.
    template <class T>
    std::string TextOf(const Ref<T>& window, std::string_view name) const {
        return TextBelow(window->Object(), name);
    }

    // A canvas without a camera: one unit is one pixel.
    SceneObject* Canvas();

    // A window, from the template that is named like its class.
    template <class T>
    Ref<T> Open() {
        auto window = AssetCache::Load<ObjectTemplate>(T::StaticClass().Name());
        return SceneObject::Copy(window, Canvas())->template GetComponent<T>();
    }

    // A component on an active object of its own.
    template <class T>
    Ref<T> Add(std::string name = "Test", SceneObject* parent = nullptr) {
        return SceneObject::Make(std::move(name), parent)->AddComponent<T>();
    }

private:
    static std::string TextBelow(const SceneObject& window, std::string_view name);

    mutable std::mutex _logAccess;
    std::vector<LogEntry> _log;
    size_t _errorsTakenUpTo = 0;
    int _logListener = 0;
    std::string _folder;
};
