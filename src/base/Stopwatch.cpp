/*
 * Measures time for the client with a clock that tests can move or stop. Now adds an offset to the
 * steady clock until StandStillForTest turns that offset into the time itself. Stopwatch builds on
 * Now alone: it sums up the finished runs and adds the current one when asked.
 */
#include "base/Stopwatch.h"

#include <atomic>
#include <ctime>

#include "base/DeviceSleep.h"

// What is added to the machine's clock. Once the clock stands still, the time itself.
static std::atomic<std::chrono::nanoseconds> steadySetForward{std::chrono::nanoseconds(0)};
static std::atomic<bool> steadyStandsStill = false;
// Counts only once the clock stands still.
static std::atomic<std::chrono::nanoseconds> sleptSinceBoot{std::chrono::nanoseconds(0)};

static std::chrono::nanoseconds SinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

std::chrono::nanoseconds MonotonicClock::Now() {
    auto passed = steadySetForward.load(std::memory_order_relaxed);
    return steadyStandsStill ? passed : std::chrono::steady_clock::now().time_since_epoch() + passed;
}

std::chrono::nanoseconds MonotonicClock::NowWithSleep() {
    // One reading of one clock: what is reckoned from several can step back.
    return steadyStandsStill ? Now() + sleptSinceBoot.load() : SinceBoot() + steadySetForward.load();
}

// Adds the present reading to what was set forward before, so that Now does not jump. With the
// clock at 100 s and 5 s set forward, the offset becomes 105 s, which Now returned already.
void MonotonicClock::StandStillForTest() {
    if (steadyStandsStill)
        return;
    const std::chrono::nanoseconds now = std::chrono::steady_clock::now().time_since_epoch();
    sleptSinceBoot = SinceBoot() - now;
    AdvanceForTest(now);
    steadyStandsStill = true;
}

// Moves NowWithSleep alone; Now stays, as on a device that slept.
void MonotonicClock::SleepForTest(std::chrono::nanoseconds time) {
    sleptSinceBoot = sleptSinceBoot.load() + time;
}

void MonotonicClock::AdvanceForTest(std::chrono::nanoseconds time) {
    steadySetForward = steadySetForward.load() + time;
}

Stopwatch Stopwatch::StartNew() {
    Stopwatch watch;
    watch.Start();
    return watch;
}

void Stopwatch::Start() {
    if (_isRunning)
        return;
    _startedAt = MonotonicClock::Now();
    _isRunning = true;
}

void Stopwatch::Stop() {
    // Has to come before the flag is cleared, or the current run would be missing from the sum. On
    // a stopped watch it changes nothing.
    _elapsedBefore = Elapsed();
    _isRunning = false;
}

void Stopwatch::Reset() {
    *this = Stopwatch();
}

void Stopwatch::Restart() {
    *this = StartNew();
}

std::chrono::nanoseconds Stopwatch::Elapsed() const {
    return _isRunning ? _elapsedBefore + (MonotonicClock::Now() - _startedAt) : _elapsedBefore;
}

int64_t Stopwatch::ElapsedMilliseconds() const {
    return std::chrono::duration_cast<std::chrono::milliseconds>(Elapsed()).count();
}

double Stopwatch::ElapsedSeconds() const {
    return std::chrono::duration<double>(Elapsed()).count();
}
