#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <string>

#include "base/ClassWide.h"
#include "engine/Event.h"
#include "engine/Routine.h"

struct EngineOptions {
    // Without window and sound.
    bool IsHeadless = false;
    // Draws all the same, in memory, for screenshots.
    bool DrawsInMemory = false;
    // Frames draw nothing, also where there is a picture.
    bool DrawsOnlyScreenshots = false;
    int Width = 1280;
    int Height = 720;
    // The size was asked for, so no setting replaces it.
    bool KeepsSize = false;
};

// The running client. One call of `Step` is one whole frame; FrameStep tells what happens in it.
class Engine {
public:
    static void Start(const EngineOptions& options = {});
    static const EngineOptions& Options();

    // `seconds` have passed since the last frame.
    static void Step(double seconds);
    // Frame after frame at the target frame rate, until the client ends or this many have run.
    static void Run(int64_t frames = std::numeric_limits<int64_t>::max());

    // Asks for the end. Handlers of OnBeforeQuit may send last requests. Frames go on until all that the end has to
    // wait for is done, for at most 2 seconds. Then all objects are told and destroyed.
    static void Quit();
    static ClassWide<Event<>> OnBeforeQuit;
    static void WaitBeforeEnd(Ptr<AsyncOperation> request);
    static bool HasEnded();
    // Ends without waiting for anything. Only between frames.
    static void End();

    // The window was minimised or came back; the system runs out of memory.
    static void SetPaused(bool paused);
    static bool IsPaused();
    static void ReportLowMemory();

    // Writes what the last frame showed; false, with the reason in the log, when that fails. What draws puts its own in
    // here in FrameStep::Start.
    static std::function<bool(const std::string& file)> SaveScreenshot;
};
