/*
 * Keeps moments as ticks counted from the start of year 1 and turns them into calendar parts, Unix
 * seconds, ISO text and dates worded for a language, and back. Text is parsed by small steps that
 * share one `Reader`: day, time of day and zone each take their characters off its front, and what
 * is left over makes the text invalid. The clocks rest on three atomics shared by the whole
 * process, which tests and `FixedDate` change. Results that could leave years 1 to 9999 mostly
 * pass through `WithinCalendar`.
 */
#include "base/DateTime.h"

#include <unicode/datefmt.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <memory>
#include <stdexcept>

#include "base/FixedDate.h"
#include "base/Stopwatch.h"

using namespace std::chrono;

namespace {

constexpr int64_t TicksPerDay = 86'400 * TimeSpan::TicksPerSecond;
constexpr sys_days FirstDay = year(1) / 1 / 1;
// One tick before year 10000: 3,652,059 days times the ticks of a day, less one.
constexpr int64_t LastTick = (sys_days(year(10'000) / 1 / 1) - FirstDay).count() * TicksPerDay - 1;
// Negative, as year 1 lies before 1970: -62,135,596,800. Subtracting it therefore moves a Unix
// time forward onto this calendar.
constexpr int64_t UnixSecondsOfStart = duration_cast<seconds>(FirstDay.time_since_epoch()).count();

// What is added to the machine's clock. While a `FixedDate` lives, the date itself.
std::atomic<int64_t> setForward = 0;
// Decides how `setForward` is read: as the answer itself while true, as an addition to the
// machine's clock while false.
std::atomic<bool> standsStill = false;
// What the steady clock adds to the monotonic one; 0 until it is asked.
std::atomic<int64_t> steadyStart = 0;

DateTime WithinCalendar(int64_t ticks) {
    return {std::clamp<int64_t>(ticks, 0, LastTick)};
}

year_month_day DateOf(DateTime time) {
    return FirstDay + days(time.Ticks / TicksPerDay);
}

// Drops the smaller units by whole division, then the larger ones by the remainder. For the minute
// of 12:30:45, 45,045 seconds / 60 = 750, and 750 % 60 = 30.
int PartOf(int64_t ticks, int64_t secondsPerPart, int64_t count) {
    return static_cast<int>(ticks / (secondsPerPart * TimeSpan::TicksPerSecond) % count);
}

// What the system's zone adds to UTC at that moment.
TimeSpan LocalOffset(DateTime utc) {
    time_t moment = utc.ToUnixSeconds();
    tm local{};
    localtime_r(&moment, &local);
    return {local.tm_gmtoff * TimeSpan::TicksPerSecond};
}

// Takes a text apart from its start.
struct Reader {
    std::string_view Rest;

    bool Skip(char c) {
        if (!Rest.starts_with(c))
            return false;
        Rest.remove_prefix(1);
        return true;
    }
    // None unless the next `count` characters are digits.
    std::optional<int> Digits(size_t count) {
        int value = 0;
        if (Rest.size() < count)
            return std::nullopt;
        for (char c : Rest.substr(0, count)) {
            if (c < '0' || c > '9')
                return std::nullopt;
            value = 10 * value + (c - '0');
        }
        // Reached only when every digit was good, so a failed call leaves `Rest` as it was.
        Rest.remove_prefix(count);
        return value;
    }
};

std::optional<int64_t> ReadDay(Reader& reader) {
    auto y = reader.Digits(4);
    auto m = reader.Skip('-') ? reader.Digits(2) : std::nullopt;
    auto d = reader.Skip('-') ? reader.Digits(2) : std::nullopt;
    // Year 0 has four digits but would lie before tick 0. Days such as 02-30 pass here and are
    // refused by `ok()`.
    if (!y || !m || !d || *y == 0)
        return std::nullopt;
    year_month_day date{year(*y), month(static_cast<unsigned>(*m)), day(static_cast<unsigned>(*d))};
    return date.ok() ? std::optional((sys_days(date) - FirstDay).count() * TicksPerDay) : std::nullopt;
}

std::optional<int64_t> ReadTimeOfDay(Reader& reader) {
    auto hour = reader.Digits(2);
    auto minute = reader.Skip(':') ? reader.Digits(2) : std::nullopt;
    // Seconds may be left out, so "12:30" counts as 12:30:00. Once the second colon is there, two
    // digits must follow.
    std::optional<int> second = 0;
    if (reader.Skip(':'))
        second = reader.Digits(2);
    if (!hour || !minute || !second || *hour > 23 || *minute > 59 || *second > 59)
        return std::nullopt;

    int64_t ticks = (*hour * 3'600 + *minute * 60 + *second) * TimeSpan::TicksPerSecond;
    if (reader.Skip('.')) {
        // Each digit is worth a tenth of the one before: ".25" adds 2 * 1,000,000 + 5 * 100,000 =
        // 2,500,000 ticks. From the eighth digit on the unit is 0, so further digits are taken off
        // but add nothing.
        int64_t unit = TimeSpan::TicksPerSecond / 10;
        for (; auto digit = reader.Digits(1); unit /= 10)
            ticks += *digit * unit;
    }
    return ticks;
}

// Answers how far the zone is ahead of UTC, negative to the west. A text that ends here counts as
// UTC, and the colon is optional: "+0200" equals "+02:00".
std::optional<int64_t> ReadZone(Reader& reader) {
    if (reader.Rest.empty() || reader.Skip('Z'))
        return 0;
    bool isEast = reader.Skip('+');
    if (!isEast && !reader.Skip('-'))
        return std::nullopt;
    auto hours = reader.Digits(2);
    reader.Skip(':');
    auto minutes = reader.Digits(2);
    if (!hours || !minutes)
        return std::nullopt;
    int64_t ticks = (*hours * 60 + *minutes) * 60 * TimeSpan::TicksPerSecond;
    return isEast ? ticks : -ticks;
}

}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    double limit = static_cast<double>(LastTick);
    // Clamping comes before the cast, because a double beyond the range of int64_t has no defined
    // result there.
    return {static_cast<int64_t>(std::clamp(std::round(seconds * TicksPerSecond), -limit, limit))};
}

int TimeSpan::Days() const {
    return static_cast<int>(Ticks / TicksPerDay);
}

int TimeSpan::Minutes() const {
    return PartOf(Ticks, 60, 60);
}

int TimeSpan::Seconds() const {
    return PartOf(Ticks, 1, 60);
}

DateTime DateTime::UtcNow() {
    if (standsStill)
        return {setForward};
    int64_t sinceUnixStart = duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count() / 100;
    return {sinceUnixStart - UnixSecondsOfStart * TimeSpan::TicksPerSecond + setForward};
}

DateTime DateTime::SteadyUtcNow() {
    const int64_t passed = MonotonicClock::NowWithSleep().count() / 100;
    int64_t unknown = 0;
    // Only the first call finds 0 and stores the start; later ones leave it alone. With a day's
    // clock of 1,000 and 50 passed, the start is 950, and at 80 passed the answer is 1,030.
    // `AdvanceForTest` no longer moves this clock once the start is set.
    steadyStart.compare_exchange_strong(unknown, UtcNow().Ticks - passed);
    return {steadyStart + passed};
}

void DateTime::AdvanceForTest(TimeSpan time) {
    setForward += time.Ticks;
}

void DateTime::ReturnToMachineClock() {
    // Clearing the start makes the next `SteadyUtcNow` take it anew from the day's clock.
    setForward = steadyStart = 0;
}

FixedDate::FixedDate(DateTime date) : _setForwardBefore(setForward.exchange(date.Ticks)) {
    standsStill = true;
}

FixedDate::~FixedDate() {
    standsStill = false;
    setForward = _setForwardBefore;
}

DateTime DateTime::FromUnixSeconds(double seconds) {
    return WithinCalendar(TimeSpan::FromSeconds(seconds).Ticks - UnixSecondsOfStart * TimeSpan::TicksPerSecond);
}

DateTime DateTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
    char text[64];
    // Going through text leaves the checking to `Parse`: month 13, hour 24 or a year of five
    // digits all fail there.
    std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", year, month, day, hour, minute, second);
    if (auto time = Parse(text))
        return *time;
    throw std::invalid_argument(std::string("There is no moment ") + text);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Reader reader{text};
    auto ticks = ReadDay(reader);
    if (!ticks || reader.Rest.empty())
        return ticks ? std::optional(DateTime{*ticks}) : std::nullopt;
    if (!reader.Skip('T') && !reader.Skip(' '))
        return std::nullopt;
    auto timeOfDay = ReadTimeOfDay(reader);
    auto zone = ReadZone(reader);
    if (!timeOfDay || !zone || !reader.Rest.empty())
        return std::nullopt;
    // A zone to the east is ahead of UTC, hence the minus: 12:30+02:00 becomes 10:30. Near either
    // end of the calendar this may step outside, so it is clamped.
    return WithinCalendar(*ticks + *timeOfDay - *zone);
}

DateTime DateTime::ToLocal() const {
    // Nothing in the result marks it as local; `ToIsoText` would still put a "Z" behind it.
    return WithinCalendar((*this + LocalOffset(*this)).Ticks);
}

int64_t DateTime::ToUnixSeconds() const {
    // Ticks count from year 1, so the division rounds down before 1970 as well: half a second
    // before it gives -1, not 0.
    return Ticks / TimeSpan::TicksPerSecond + UnixSecondsOfStart;
}

int DateTime::Year() const {
    return static_cast<int>(DateOf(*this).year());
}

int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(DateOf(*this).month()));
}

int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(DateOf(*this).day()));
}

int DateTime::Hour() const {
    return PartOf(Ticks, 3'600, 24);
}

int DateTime::Minute() const {
    return PartOf(Ticks, 60, 60);
}

int DateTime::Second() const {
    return PartOf(Ticks, 1, 60);
}

DateTime DateTime::Date() const {
    return {Ticks - Ticks % TicksPerDay};
}

DateTime DateTime::AddDays(double days) const {
    return WithinCalendar(Ticks + TimeSpan::FromDays(days).Ticks);
}

std::string DateTime::ToIsoText() const {
    char text[64];
    int length = std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d.%07d", Year(), Month(), Day(), Hour(),
                               Minute(), Second(), static_cast<int>(Ticks % TimeSpan::TicksPerSecond));
    std::string result(text, static_cast<size_t>(length));
    // The fraction is written with all seven digits, so the trimming stops at the point at the
    // latest and cannot eat zeros of the seconds. ".2500000" becomes ".25"; ".0000000" leaves a
    // bare point, which goes next.
    result.erase(result.find_last_not_of('0') + 1);
    if (result.ends_with('.'))
        result.pop_back();
    return result + 'Z';
}

std::string DateTime::MonthAndDay(std::string_view language) const {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::DateFormat> format(
        icu::DateFormat::createInstanceForSkeleton("MMMd", icu::Locale(std::string(language).c_str()), error));
    std::string text;
    if (U_SUCCESS(error)) {
        // The ticks are shown as they are. In the default zone of the system the day could shift
        // by one.
        format->setTimeZone(*icu::TimeZone::getGMT());
        icu::UnicodeString written;
        format->format(static_cast<double>(ToUnixSeconds()) * 1'000, written).toUTF8String(text);
    }
    return text;
}
