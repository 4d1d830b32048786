#pragma once

#include <chrono>

namespace MonotonicClock {

// For tests, once the clock stands still: the device sleeps so long. Defined beside the clock, in Stopwatch.cpp.
void SleepForTest(std::chrono::nanoseconds time);

}  // namespace MonotonicClock
