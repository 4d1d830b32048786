/*
 * Pushes the clocks forward by hand, so that a minute passes without waiting, and checks how the
 * stopwatch and the steady time follow. The tolerances leave room for the time the test itself
 * takes.
 */
#include "base/Stopwatch.h"

#include <gtest/gtest.h>

#include "base/DateTime.h"

namespace {

using namespace std::chrono_literals;

TEST(Stopwatch, CountsWithoutPauses) {
    Stopwatch watch = Stopwatch::StartNew();
    MonotonicClock::AdvanceForTest(1s);
    // The watch is running already. This call must not drop the first second: 1 s + 1 s make 2000
    // ms.
    watch.Start();
    MonotonicClock::AdvanceForTest(1s);
    watch.Stop();
    int64_t stopped = watch.ElapsedMilliseconds();
    EXPECT_NEAR(stopped, 2000, 500);

    MonotonicClock::AdvanceForTest(60s);
    EXPECT_EQ(watch.ElapsedMilliseconds(), stopped);
    watch.Start();
    MonotonicClock::AdvanceForTest(3s);
    // 2 s from before the stop and 3 s since; the 60 s in between do not count.
    EXPECT_NEAR(watch.ElapsedSeconds(), 5, 0.5);

    watch.Restart();
    EXPECT_TRUE(watch.IsRunning());
    EXPECT_LT(watch.ElapsedMilliseconds(), 500);
    watch.Reset();
    EXPECT_FALSE(watch.IsRunning());
    EXPECT_EQ(watch.ElapsedMilliseconds(), 0);
}

TEST(Stopwatch, DueTimesDoNotFollowTheClockOfTheDay) {
    DateTime steady = DateTime::SteadyUtcNow(), before = DateTime::UtcNow();
    DateTime::AdvanceForTest(TimeSpan::FromDays(-2));
    MonotonicClock::AdvanceForTest(60s);
    EXPECT_NEAR((DateTime::UtcNow() - before).TotalDays(), -2, 0.01);
    EXPECT_NEAR((DateTime::SteadyUtcNow() - steady).TotalSeconds(), 60, 1);
    // Undoes the shift of -2 days, which later tests in the same process would otherwise inherit.
    DateTime::AdvanceForTest(TimeSpan::FromDays(2));
}

TEST(Stopwatch, DueTimesNeverStepBack) {
    // So many that the thread is interrupted now and then while it reads the clock.
    constexpr int Readings = 500'000;
    int stepsBack = 0;
    DateTime last = DateTime::SteadyUtcNow();
    for (int i = 0; i < Readings; i++) {
        const DateTime now = DateTime::SteadyUtcNow();
        stepsBack += now < last;
        last = now;
    }
    EXPECT_EQ(stepsBack, 0);
}

}  // namespace
