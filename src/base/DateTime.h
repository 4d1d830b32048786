#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A span of time in ticks of 100 nanoseconds.
struct TimeSpan {
    int64_t Ticks = 0;

    static constexpr int64_t TicksPerSecond = 10'000'000;
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86'400); }

    double TotalSeconds() const { return static_cast<double>(Ticks) / TicksPerSecond; }
    double TotalHours() const { return TotalSeconds() / 3'600; }
    double TotalDays() const { return TotalSeconds() / 86'400; }
    // The parts of the span as a clock would show them.
    int Days() const;
    int Minutes() const;
    int Seconds() const;

    friend auto operator<=>(const TimeSpan&, const TimeSpan&) = default;
    friend TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
    friend TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
};

// A moment of the calendar, years 1 to 9999, in ticks since the start of year 1.
struct DateTime {
    int64_t Ticks = 0;

    // The clock of the day; tests set it forward.
    static DateTime UtcNow();
    // For when something is due. The day's clock may be set while the client runs, and this one goes on as it was.
    static DateTime SteadyUtcNow();
    static DateTime FromUnixSeconds(double seconds);
    // Throws std::invalid_argument when there is no such day.
    static DateTime FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    // "2031-05-04T12:30:00Z", with or without fraction, zone or time. A zone is taken off: the answer is in UTC.
    static std::optional<DateTime> Parse(std::string_view text);
    static void AdvanceForTest(TimeSpan time);
    // Takes back what `AdvanceForTest` has done.
    static void ReturnToMachineClock();

    // By the zone of the system.
    DateTime ToLocal() const;
    int64_t ToUnixSeconds() const;
    // 1 to 9999, 1 to 12, 1 to 31.
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    DateTime Date() const;
    // Past the last day of the calendar, that day.
    DateTime AddDays(double days) const;

    // Of a moment in UTC: "2031-05-04T12:30:00Z", with a fraction where there is one. `Parse` reads it back exactly.
    std::string ToIsoText() const;
    // "Dec 26" in the given language.
    std::string MonthAndDay(std::string_view language) const;

    friend auto operator<=>(const DateTime&, const DateTime&) = default;
    friend DateTime operator+(DateTime a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
    friend DateTime operator-(DateTime a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
    friend TimeSpan operator-(DateTime a, DateTime b) { return {a.Ticks - b.Ticks}; }
};
