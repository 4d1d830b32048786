/*
 * Runs a headless engine for one test and moves its clocks by hand. Step is the base of
 * everything: it sets the clocks forward, then runs one frame. Input methods queue events and then
 * step, so the client sees them in that frame. A listener gathers log lines under a lock, and
 * _errorsTakenUpTo marks how far they have been searched for errors; the destructor reports those
 * after it.
 */
#include "tests/support/engine/TestClient.h"

#include <cmath>
#include <filesystem>
#include <thread>

#include <gtest/gtest.h>

#include "base/ClassWide.h"
#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Preferences.h"
#include "base/Random.h"
#include "base/Stopwatch.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

TestClient::TestClient(EngineOptions options) {
    ClassWideBase::ResetAll();
    MonotonicClock::StandStillForTest();
    _folder = Files::Join(std::filesystem::temp_directory_path().string(), "client-" + Random::Guid());
    Files::MakeFolders(_folder);
    Files::SetPersistentFolder(_folder);
    Preferences::Reload();

    Log::SetConsole(false);
    // In place before the engine starts, so that errors during the start are kept as well.
    _logListener = Log::AddListener([this](const LogEntry& entry) {
        std::lock_guard lock(_logAccess);
        _log.push_back(entry);
    });
    options.IsHeadless = true;
    Engine::Start(options);
}

TestClient::~TestClient() {
    // Ends while the listener is still there, so that errors logged on the way out also fail the
    // test.
    Engine::End();
    Log::RemoveListener(_logListener);
    for (; _errorsTakenUpTo < _log.size(); _errorsTakenUpTo++) {
        const LogEntry& entry = _log[_errorsTakenUpTo];
        if (entry.Level >= LogLevel::Error)
            ADD_FAILURE() << "The client logged: " << entry.Text << "\n" << entry.Stack;
    }
    ClassWideBase::ResetAll();
    Files::DeleteFolder(_folder);
}

void TestClient::Step(double seconds) {
    SetClocksForward(seconds);
    Engine::Step(seconds);
}

void TestClient::Run(double seconds) {
    constexpr double Rounding = 1e-6;
    // Part of a frame counts as a whole one: at 60 frames a second, 0.11 seconds are 6.6 frames
    // and give 7. Taking off Rounding keeps a quotient a hair above 6 from becoming 7.
    auto frames = std::llround(std::ceil(seconds / FrameTime - Rounding));
    for (long long i = 0; i < frames; i++)
        Step();
}

bool TestClient::RunUntil(const std::function<bool()>& isSo) {
    // About as fast as real time, so that neither side gives up the other.
    for (int i = 0; i < 10'000; i++) {
        // Asked before each step, so nothing runs if it already holds. Every round sleeps 1 ms and
        // moves the clocks by as much; 10,000 rounds make the 10 seconds.
        if (isSo())
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Step(0.001);
    }
    return false;
}

void TestClient::SetClocksForward(double seconds) {
    // Rounded to whole nanoseconds: a frame of 1/60 second is 16,666,667.
    MonotonicClock::AdvanceForTest(std::chrono::nanoseconds(std::llround(seconds * 1e9)));
    DateTime::AdvanceForTest(TimeSpan::FromSeconds(seconds));
}

std::vector<LogEntry> TestClient::LogLines() const {
    // A copy made under the lock, so the caller can go through it while more lines are added.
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
    // Moves past all lines, not just errors. With errors at 2 and 4 of five lines, both are
    // returned and the mark ends at 5, so neither the next call nor the destructor sees them
    // again.
    for (; _errorsTakenUpTo < _log.size(); _errorsTakenUpTo++) {
        const LogEntry& entry = _log[_errorsTakenUpTo];
        if (entry.Level >= LogLevel::Error)
            errors.push_back(entry.Text);
    }
    return errors;
}

// --- The player's hands ---

static Vector2 MiddleOf(SceneObject& object) {
    // A rectangle's position need not be its middle, so the centre of its area is used; other
    // objects have only their position.
    auto* rectangle = dynamic_cast<Rectangle*>(&object.Transform());
    Vector3 middle =
        rectangle ? rectangle->ToWorld(Vector3(rectangle->Area().Centre())) : object.Transform().Position();
    auto canvas = ::Canvas::Of(object);
    // A canvas without a camera does not fall back to the main one: its world positions are taken
    // as pixels.
    Ref<Camera> camera = canvas ? canvas->Camera() : Camera::Main();
    return static_cast<Vector2>(camera ? camera->WorldToScreen(middle) : middle);
}

TestClient::Place::Place(const Ref<SceneObject>& object) : Position(MiddleOf(*object)) {}

void TestClient::MoveMouse(const Place& to) {
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = to.Position});
    Step();
}

void TestClient::PressMouse(const Place& at, MouseButton button) {
    InputEvents::Add({.Kind = InputKind::MouseDown, .Position = at.Position, .Button = button});
    Step();
}

void TestClient::ReleaseMouse(const Place& at, MouseButton button) {
    InputEvents::Add({.Kind = InputKind::MouseUp, .Position = at.Position, .Button = button});
    Step();
}

void TestClient::Click(const Place& at, MouseButton button) {
    // Only queued. ReleaseMouse adds the release and steps, so both fall into one frame.
    InputEvents::Add({.Kind = InputKind::MouseDown, .Position = at.Position, .Button = button});
    ReleaseMouse(at, button);
}

// Seven frames: the press, five moves and the release. From x = 0 to 100 the moves go to 20, 40,
// 60, 80 and 100.
void TestClient::Drag(const Place& from, const Place& to) {
    constexpr int Moves = 5;
    PressMouse(from);
    for (int i = 1; i <= Moves; i++)
        MoveMouse(Lerp(from.Position, to.Position, static_cast<float>(i) / Moves));
    ReleaseMouse(to);
}

void TestClient::Turn(const Place& at, Vector2 notches) {
    // The wheel event carries the notches in Position, so the place has to come from a mouse move
    // queued before it.
    InputEvents::Add({.Kind = InputKind::MouseMoved, .Position = at.Position});
    InputEvents::Add({.Kind = InputKind::Wheel, .Position = notches});
    Step();
}

void TestClient::Touch(const Place& at, TouchPhase phase, int finger) {
    InputEvents::Add({.Kind = InputKind::TouchChanged, .Position = at.Position, .Finger = finger, .Phase = phase});
    Step();
}

// Two frames, unlike a click: one for the start of the touch, one for its end.
void TestClient::Tap(const Place& at, int finger) {
    Touch(at, TouchPhase::Began, finger);
    Touch(at, TouchPhase::Ended, finger);
}

void TestClient::PressKey(Key key, std::initializer_list<Key> held) {
    // Held keys go down before the key and up after it, so they enclose it in the queue, all for a
    // single frame.
    for (Key other : held)
        InputEvents::Add({.Kind = InputKind::KeyDown, .Key = other});
    InputEvents::Add({.Kind = InputKind::KeyDown, .Key = key});
    InputEvents::Add({.Kind = InputKind::KeyUp, .Key = key});
    for (Key other : held)
        InputEvents::Add({.Kind = InputKind::KeyUp, .Key = other});
    Step();
}

void TestClient::Type(std::string text) {
    InputEvents::Add({.Kind = InputKind::Written, .Text = std::move(text)});
    Step();
}

SceneObject* TestClient::Canvas() {
    // Made on the first call and found by its name on later ones, so that windows share it.
    if (auto canvas = SceneObject::Find("CanvasRoot"))
        return canvas.Get();
    return &Add<::Canvas>("CanvasRoot")->Object();
}

std::string TestClient::TextBelow(const SceneObject& window, std::string_view name) {
    for (const Ref<Label>& label : window.GetComponentsInChildren<Label>(Inactive::Include)) {
        // Climbs from the label to just below the window, so the label's own object or one around
        // it may have the name, but not the window itself. Inactive labels count, too.
        for (Ref<SceneObject> above = &label->Object(); above && above.Get() != &window; above = above->Parent()) {
            if (above->Name() == name)
                return label->Text();
        }
    }
    ADD_FAILURE() << "No text " << name << " in " << window.Name();
    return "";
}
