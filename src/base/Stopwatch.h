#pragma once

#include <chrono>
#include <cstdint>

// Monotonic time since it was started, without the pauses. Starting a running one changes nothing.
class Stopwatch {
public:
    static Stopwatch StartNew();

    void Start();
    void Stop();
    void Reset();
    void Restart();
    bool IsRunning() const { return _isRunning; }
    int64_t ElapsedMilliseconds() const;
    double ElapsedSeconds() const;

private:
    std::chrono::nanoseconds Elapsed() const;

    std::chrono::nanoseconds _startedAt{0};
    std::chrono::nanoseconds _elapsedBefore{0};
    bool _isRunning = false;
};

// The monotonic clock that everything measures with. Tests set it forward.
namespace MonotonicClock {

std::chrono::nanoseconds Now();
// Goes on while the device sleeps.
std::chrono::nanoseconds NowWithSleep();
void AdvanceForTest(std::chrono::nanoseconds time);
// From now on only `AdvanceForTest` moves it.
void StandStillForTest();

}  // namespace MonotonicClock
