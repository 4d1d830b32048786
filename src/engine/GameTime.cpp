/*
 * Keeps the clocks that BeginFrame moves on once a frame, and works out from the scaled time how
 * many fixed steps are due.
 */
#include "engine/GameTime.h"

#include <algorithm>
#include <chrono>

#include "base/ClassWide.h"
#include "base/Stopwatch.h"

namespace GameTime {

namespace {

// A third of a second.
constexpr int MostFixedSteps = 17;

struct Clocks {
    double Now = 0;
    double UnscaledNow = 0;
    float Delta = 0;
    float UnscaledDelta = 0;
    float Scale = 1;
    double FixedBacklog = 0;
    int64_t FramesBegun = 0;
    int TargetFrameRate = 60;
};

ClassWide<Clocks> clocks;
// One millisecond early, so that RealSinceStart is above 0 even when asked at once.
const std::chrono::nanoseconds processStart = MonotonicClock::Now() - std::chrono::milliseconds(1);

}  // namespace

float Now() {
    return static_cast<float>(clocks->Now);
}
float Delta() {
    return clocks->Delta;
}
double UnscaledNow() {
    return clocks->UnscaledNow;
}
float UnscaledDelta() {
    return clocks->UnscaledDelta;
}
double RealSinceStart() {
    return std::chrono::duration<double>(MonotonicClock::Now() - processStart).count();
}
int64_t FrameNumber() {
    // The first BeginFrame makes the count 1, which is frame 0; before it the result is 0 too, not
    // -1.
    return std::max<int64_t>(clocks->FramesBegun - 1, 0);
}

float Scale() {
    return clocks->Scale;
}
void SetScale(float scale) {
    clocks->Scale = std::clamp(scale, 0.f, 100.f);
}

int TargetFrameRate() {
    return clocks->TargetFrameRate;
}
void SetTargetFrameRate(int framesPerSecond) {
    clocks->TargetFrameRate = std::clamp(framesPerSecond, 1, 1000);
}

double ExactNow() {
    return clocks->Now;
}

int64_t FramesBegun() {
    return clocks->FramesBegun;
}

void BeginFrame(double realSeconds) {
    realSeconds = std::max(realSeconds, 0.0);
    double scaled = realSeconds * clocks->Scale;
    clocks->FramesBegun++;
    clocks->UnscaledDelta = static_cast<float>(realSeconds);
    clocks->Delta = static_cast<float>(scaled);
    clocks->UnscaledNow += realSeconds;
    clocks->Now += scaled;
    // Fed with scaled time, so at scale 0 no new fixed steps fall due.
    clocks->FixedBacklog += scaled;
}

int TakeFixedSteps() {
    // Frames rarely add up to whole steps exactly; a step that is due but for rounding runs now.
    constexpr double Rounding = 1e-6;
    // A backlog of 0.05 s gives 2 steps and leaves 0.01 s for later frames. One of 0.5 s gives 25,
    // of which 17 run and the rest is dropped. The limit of 1e6 keeps the cast within int after a
    // very long frame.
    int due = static_cast<int>(std::min((clocks->FixedBacklog + Rounding) / FixedDelta, 1e6));
    // What a long frame cannot catch up with is dropped.
    clocks->FixedBacklog = due > MostFixedSteps ? 0 : clocks->FixedBacklog - due * double{FixedDelta};
    return std::min(due, MostFixedSteps);
}

}  // namespace GameTime
