/*
 * Tests moments, local time and spans. Texts are read into UTC and written back from it, results
 * outside the calendar stop at its ends, and wrong dates are refused. Zone and language are set by
 * the tests themselves, so the machine's settings do not matter.
 */
#include "base/DateTime.h"

#include <gtest/gtest.h>

#include "tests/support/base/OtherZone.h"

namespace {

// A text without a zone counts as UTC. An offset is taken away: 12:30:07.25 at +02:00 becomes
// 10:30:07.25, and 00:10 at -0030 becomes 00:40.
TEST(DateTime, ReadsAndWritesMoments) {
    std::pair<const char*, const char*> cases[] = {
        {"2031-05-04T12:30:00Z", "2031-05-04T12:30:00Z"},
        {"2031-05-04 12:30", "2031-05-04T12:30:00Z"},
        {"2031-05-04", "2031-05-04T00:00:00Z"},
        {"2031-05-04T12:30:07.25+02:00", "2031-05-04T10:30:07.25Z"},
        {"2031-01-01T00:10:00-0030", "2031-01-01T00:40:00Z"},
        {"9999-12-31T23:59:59.9999999Z", "9999-12-31T23:59:59.9999999Z"},
        // There is no day before.
        {"0001-01-01T00:00:00+05:00", "0001-01-01T00:00:00Z"},
        {"2028-02-29", "2028-02-29T00:00:00Z"},
    };
    for (auto& [text, expected] : cases) {
        auto time = DateTime::Parse(text);
        ASSERT_TRUE(time) << text;
        EXPECT_EQ(time->ToIsoText(), expected);
    }
    // The whole text must fit: a missing part, a day that the month lacks, hour 24 or a letter too
    // many gives no value.
    for (const char* text : {"", "2031", "2031-02-29", "0000-01-01", "2031-13-01", "2031-05-04T", "2031-05-04T24:00",
                             "2031-05-04T12:30Zx", "2031-05-04T12", "tomorrow"})
        EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(DateTime, CountsOnTheCalendar) {
    DateTime time = DateTime::FromUnixSeconds(1'700'000'000.5);
    EXPECT_EQ(time.ToIsoText(), "2023-11-14T22:13:20.5Z");
    // The half second is dropped here, though the moment itself keeps it.
    EXPECT_EQ(time.ToUnixSeconds(), 1'700'000'000);
    EXPECT_EQ(time.Date(), DateTime::FromDate(2023, 11, 14));
    EXPECT_EQ(time.AddDays(-0.5), DateTime::FromUnixSeconds(1'700'000'000.5 - 43'200));
    EXPECT_THROW(DateTime::FromDate(2031, 2, 29), std::invalid_argument);
}

// 1e300 fits no whole number of 64 bits, and converting it would be undefined in C++, so the limit
// has to apply before the conversion. A default DateTime is the lowest moment.
TEST(DateTime, StopsAtTheEndsOfTheCalendar) {
    const DateTime time = DateTime::FromDate(2031, 5, 4);
    const DateTime last = *DateTime::Parse("9999-12-31T23:59:59.9999999Z");
    EXPECT_EQ(time.AddDays(1e300), last);
    EXPECT_EQ(DateTime::FromUnixSeconds(1e300), last);
    EXPECT_EQ(time.AddDays(-1e300), DateTime());
}

TEST(DateTime, FollowsTheZoneOfTheSystem) {
    // In this notation CET-1 lies one hour ahead of UTC. Summer time runs from the last Sunday of
    // March to the last Sunday of October. The object has a name so that it lives as long as the
    // test.
    const OtherZone zone("CET-1CEST,M3.5.0,M10.5.0/3");
    std::pair<const char*, const char*> cases[] = {
        {"2031-01-10T12:00:00Z", "2031-01-10T13:00:00Z"},
        {"2031-07-10T12:00:00Z", "2031-07-10T14:00:00Z"},
        // That night the clocks go from 2 to 3.
        {"2031-03-30T00:30:00Z", "2031-03-30T01:30:00Z"},
        {"2031-03-30T01:30:00Z", "2031-03-30T03:30:00Z"},
    };
    // ToLocal moves the clock but the text still ends in Z, so 01:30 UTC in summer time reads
    // 03:30Z.
    for (auto& [utc, local] : cases)
        EXPECT_EQ(DateTime::Parse(utc)->ToLocal().ToIsoText(), local);
}

TEST(DateTime, WritesDaysLikeEachLanguage) {
    struct {
        const char *Language, *Day;
    } cases[] = {{"en-US", "Dec 26"},     {"de-DE", "26. Dez."}, {"fr-FR", "26 déc."},
                 {"pt-BR", "26 de dez."}, {"pl-PL", "26 gru"},   {"ja-JP", "12月26日"}};
    for (auto& [language, day] : cases)
        EXPECT_EQ(DateTime::FromDate(2031, 12, 26).MonthAndDay(language), day);
}

TEST(DateTime, ShowsSpansLikeAClock) {
    // Two days, 1 hour, 5 minutes and 7.9 seconds. The parts are cut, not rounded, so the seconds
    // are 7; the total in hours is 48 + 1 + 0.0833 + 0.0022.
    TimeSpan span = TimeSpan::FromSeconds(2 * 86'400 + 3'600 + 5 * 60 + 7.9);
    EXPECT_EQ(span.Days(), 2);
    EXPECT_EQ(span.Minutes(), 5);
    EXPECT_EQ(span.Seconds(), 7);
    EXPECT_NEAR(span.TotalHours(), 49.0855, 1e-3);
}

}  // namespace
