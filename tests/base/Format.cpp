#include "base/Format.h"

#include <gtest/gtest.h>

#include "base/Log.h"

namespace {

ENUM(Metal, int32_t, Iron, Silver = 10);

TEST(Format, PutsValuesIntoPatterns) {
    std::string gold = "gold";
    const std::pair<std::string, std::string> cases[] = {
        {Format("{1} of {0}, {1}", gold, 3), "3 of gold, 3"},
        {Format("{{{0}}}", true), "{True}"},
        {Format("{0} {1} {2}", Metal::Silver, static_cast<Metal>(7), nullptr), "Silver 7 "},
        {Format("{0} {1} {2} {3}", 25.0f, 7.5f, 0.1f, 100000.0f), "25 7.5 0.1 100000"},
        {Format("{0} {1}", INT64_MIN, UINT64_MAX), "-9223372036854775808 18446744073709551615"},
        {Format("[{0,5}|{0, -5}|{0,1}]", "zł"), "[   zł|zł   |zł]"},
        {Format("{0:D2}:{1:00}", 7, 5.4), "07:05"},
        {Format("{0:D3}|{1:D3}|{0:text}", "a", -4), "a|-004|a"},
        {Format("{0,10:N2}", 1234.5f), "  1,234.50"},
        {Format("{0:N2} {1:N0} {2:N2}", -0.001, 2.5, 0.125), "0.00 3 0.13"},
        {Format("{0:#,#} {1:#,#} {2:0.00}", 1234567, 999, 0.005), "1,234,567 999 0.01"},
    };
    for (auto& [formatted, expected] : cases)
        EXPECT_EQ(formatted, expected);
}

TEST(Format, BadPatternThrowsAndALocalisedOneIsShownAsItIs) {
    Log::SetConsole(false);
    int lines = 0;
    int listener = Log::AddListener([&](const LogEntry&) { lines++; });
    const char* patterns[] = {"{",    "}",     "{0",     "{}",     "{x}",          "{1}",           "{-1}",
                              "{0,}", "{0,x}", "{0:Q2}", "{0:D}}", "{0,99999999}", "{0:D999999999}"};
    for (const char* pattern : patterns) {
        EXPECT_THROW(Format(pattern, 1), std::invalid_argument) << pattern;
        EXPECT_EQ(FormatLocalized(pattern, 1), pattern);
    }
    EXPECT_EQ(lines, std::size(patterns));
    Log::RemoveListener(listener);
    Log::SetConsole(true);
}

}  // namespace
