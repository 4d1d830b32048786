/*
 * Takes the client from Start through its frames to its end. Run paces the frames and hands each
 * to Step, which sets the clocks, goes through the frame steps in order, saves preferences and
 * then looks whether an end is due. Quit only leaves a wish in the shared state; EndWhenDue acts
 * on it after a frame and calls End once the awaited requests are done or have taken too long.
 */
#include "engine/Engine.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

#include "base/Lists.h"
#include "base/Log.h"
#include "base/Preferences.h"
#include "base/Stopwatch.h"
#include "engine/FrameSystem.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "engine/Lifecycle.h"
#include "engine/Routines.h"
#include "engine/Scenes.h"
#include "engine/draw/Window.h"

namespace {

constexpr double LongestWaitBeforeEnd = 2;

enum class Phase : uint8_t { Stopped, Running, Ending };

struct State {
    EngineOptions Options;
    Phase Now = Phase::Stopped;
    bool QuitIsAsked = false;
    bool IsPaused = false;
    // Real time, so a time scale of 0 cannot hold up the end.
    double EndingSince = 0;
    std::vector<Ptr<AsyncOperation>> AwaitedRequests;
};
ClassWide<State> state;

void ForgetDoneRequests() {
    std::erase_if(state->AwaitedRequests, [](const auto& request) { return request->IsDone(); });
}

void RunFixedSteps() {
    // Asked once for the whole loop, because the call also takes the steps out of the backlog.
    for (int due = GameTime::TakeFixedSteps(); due > 0; due--)
        Lifecycle::RunFixedStep();
}

// The engine's own part of a frame.
struct OwnStep {
    FrameStep Step;
    void (*Run)();
};
constexpr OwnStep OwnSteps[] = {
    {FrameStep::SceneChange, &Scenes::ChangeWhenDue},
    {FrameStep::FixedSteps, &RunFixedSteps},
    {FrameStep::FirstFrames, &Lifecycle::RunFirstFrames},
    {FrameStep::EachFrame, &Lifecycle::RunEachFrame},
    {FrameStep::Routines, &Routines::RunFrame},
    {FrameStep::LateFrame, &Lifecycle::RunLateFrame},
    {FrameStep::Destructions, &Lifecycle::RunDestructions},
    {FrameStep::GuiPass, &Lifecycle::RunGuiPass},
    {FrameStep::EndOfFrame, &Routines::RunEndOfFrame},
};

void RunFrame() {
    // Presentation is the last step inside a frame; Start, End and Count come after it in the enum
    // and must stay out of this loop.
    for (int i = 0; i <= static_cast<int>(FrameStep::Presentation); i++) {
        auto step = static_cast<FrameStep>(i);
        if (const OwnStep* own = Lists::Find(OwnSteps, step, &OwnStep::Step))
            Guarded({}, own->Run);
        FrameSystem::Run(step);
    }
}

void EndWhenDue() {
    // Leaving Running here makes OnBeforeQuit go out once, however often Quit is called.
    if (state->QuitIsAsked && state->Now == Phase::Running) {
        state->Now = Phase::Ending;
        state->EndingSince = GameTime::RealSinceStart();
        (*Engine::OnBeforeQuit)();
    }
    if (state->Now != Phase::Ending)
        return;
    ForgetDoneRequests();
    // With nothing to wait for, the end comes in the same frame. A request that hangs from second
    // 10 on is given up in the first frame at or after second 12.
    if (state->AwaitedRequests.empty() || GameTime::RealSinceStart() - state->EndingSince >= LongestWaitBeforeEnd)
        Engine::End();
}

}  // namespace

ClassWide<Event<>> Engine::OnBeforeQuit;
std::function<bool(const std::string& file)> Engine::SaveScreenshot = [](const std::string& file) {
    Log::Error("There is no screenshot in " + file + ", because nothing draws.");
    return false;
};

void Engine::Start(const EngineOptions& options) {
    state->Options = options;
    state->Now = Phase::Running;
    // Comes after the options are stored, because systems of this step may read them.
    FrameSystem::Run(FrameStep::Start);
}

const EngineOptions& Engine::Options() {
    return state->Options;
}

void Engine::Step(double seconds) {
    if (HasEnded())
        return;
    GameTime::BeginFrame(seconds);
    RunFrame();
    Preferences::SaveWhenDue();
    // Comes last, when the callbacks of the frame have returned, because End frees the memory of
    // all objects.
    EndWhenDue();
}

void Engine::Run(int64_t frames) {
    using namespace std::chrono;
    auto lastFrame = steady_clock::now(), due = lastFrame;
    for (int64_t i = 0; i < frames && !HasEnded(); i++) {
        std::this_thread::sleep_until(due);
        auto now = steady_clock::now();
        auto frame = nanoseconds(1s) / GameTime::TargetFrameRate();
        // The screen sets the pace, and the client only sleeps for most of a frame: two clocks at once would make a
        // frame miss the screen now and then. Hidden windows do not wait for it.
        const nanoseconds onScreen = IsPaused() ? 0ns : Window::TimeOnScreen(GameTime::TargetFrameRate());
        // At 16 ms on screen the client sleeps until 12 ms after the last due time, and the wait
        // for the screen takes the rest.
        if (onScreen > 0ns)
            frame = onScreen * 3 / 4;
        // A late frame moves the schedule on instead of being caught up with: due at 100 ms with
        // 16 ms frames but started at 150 ms, the next is due at 150 ms, not 116 ms.
        due = std::max(due + frame, now);
        Step(duration<double>(now - lastFrame).count());
        lastFrame = now;
    }
}

void Engine::Quit() {
    state->QuitIsAsked = true;
}

void Engine::WaitBeforeEnd(Ptr<AsyncOperation> request) {
    ForgetDoneRequests();
    if (request)
        state->AwaitedRequests.push_back(std::move(request));
}

bool Engine::HasEnded() {
    return state->Now == Phase::Stopped;
}

void Engine::End() {
    if (HasEnded())
        return;
    // Told while the objects still stand; after DestroyEverything there is nobody left to hear it.
    Lifecycle::TellQuitting();
    Lifecycle::DestroyEverything();
    state->Now = Phase::Stopped;
    // Before anything that may take its time to close.
    Preferences::SaveNow();
    FrameSystem::Run(FrameStep::End);
}

void Engine::SetPaused(bool paused) {
    // Components hear only of changes, so setting the same value twice tells them once.
    if (std::exchange(state->IsPaused, paused) != paused)
        Lifecycle::TellPaused(paused);
}

bool Engine::IsPaused() {
    return state->IsPaused;
}

void Engine::ReportLowMemory() {
    Lifecycle::TellLowMemory();
}
