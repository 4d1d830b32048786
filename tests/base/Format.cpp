/*
 * Runs Format over tables of patterns and compares whole texts, first for values and their
 * formats, then for plural forms. The plural test walks through languages by changing the one
 * Plurals keeps, so it has to put English back at its end. Faulty patterns go through both Format,
 * which throws, and FormatLocalized, which logs and gives the pattern back.
 */
#include "base/Format.h"

#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/Plurals.h"

namespace {

// Members are written by name and other numbers as digits: 10 gives "Silver", while 7, which no
// member has, gives "7".
ENUM(Metal, int32_t, Iron, Silver = 10);

TEST(Format, PutsValuesIntoPatterns) {
    std::string gold = "gold";
    const std::pair<std::string, std::string> cases[] = {
        {Format("{1} of {0}, {1}", gold, 3), "3 of gold, 3"},
        {Format("{{{0}}}", true), "{True}"},
        {Format("{0} {1} {2}", Metal::Silver, static_cast<Metal>(7), nullptr), "Silver 7 "},
        {Format("{0} {1} {2} {3}", 25.0f, 7.5f, 0.1f, 100000.0f), "25 7.5 0.1 100000"},
        {Format("{0} {1}", INT64_MIN, UINT64_MAX), "-9223372036854775808 18446744073709551615"},
        // Widths count letters, not bytes.
        {Format("[{0,5}|{0, -5}|{0,1}]", "zł"), "[   zł|zł   |zł]"},
        {Format("{0:D2}:{1:00}", 7, 5.4), "07:05"},
        // Texts ignore a format.
        {Format("{0:D3}|{1:D3}|{0:text}", "a", -4), "a|-004|a"},
        {Format("{0,10:N2}", 1234.5f), "  1,234.50"},
        // Halves are rounded up, and 0 has no sign.
        {Format("{0:N2} {1:N0} {2:N2}", -0.001, 2.5, 0.125), "0.00 3 0.13"},
        {Format("{0:#,#} {1:#,#} {2:0.00}", 1234567, 999, 0.005), "1,234,567 999 0.01"},
    };
    for (auto& [formatted, expected] : cases)
        EXPECT_EQ(formatted, expected);
}

TEST(Format, CountsAsTheLanguageDoes) {
    struct Row {
        const char *Language, *Pattern;
        std::vector<std::string> Counts;
    };
    const Row rows[] = {
        {"en", "{0} {0:|card|cards}", {"0 cards", "1 card", "2 cards", "5 cards", "21 cards", "1000000 cards"}},
        {"fr", "{0} {0:|carte|cartes}", {"0 carte", "1 carte", "2 cartes", "5 cartes", "21 cartes", "1000000 cartes"}},
        {"ru", "{0} {0:|карта|карты|карт}", {"0 карт", "1 карта", "2 карты", "5 карт", "21 карта", "1000000 карт"}},
        {"tr", "{0} {0:|kart}", {"0 kart", "1 kart", "2 kart", "5 kart", "21 kart", "1000000 kart"}},
    };
    // In the same order as the Counts of a row, which are looked up by index. 21 tells Russian
    // from the others: it takes the form of 1 there.
    const int counts[] = {0, 1, 2, 5, 21, 1000000};
    for (const Row& row : rows) {
        Plurals::SetLanguage(row.Language);
        for (size_t i = 0; i < std::size(counts); i++)
            EXPECT_EQ(Format(row.Pattern, counts[i]), row.Counts[i]);
    }
    Plurals::SetLanguage("en");
}

TEST(Format, BadPatternThrowsAndALocalisedOneIsShownAsItIs) {
    Log::SetConsole(false);
    int logged = 0;
    int listener = Log::AddListener([&](const LogEntry&) { logged++; });
    const char* patterns[] = {"{",    "}",     "{0",     "{}",     "{x}",          "{1}",           "{-1}",
                              "{0,}", "{0,x}", "{0:Q2}", "{0:D}}", "{0,99999999}", "{0:D999999999}"};
    for (const char* pattern : patterns) {
        EXPECT_THROW(Format(pattern, 1), std::invalid_argument) << pattern;
        EXPECT_EQ(FormatLocalized(pattern, 1), pattern);
    }
    // One entry for each of the 13 patterns, though each went through both functions.
    EXPECT_EQ(logged, std::size(patterns));
    Log::RemoveListener(listener);
    Log::SetConsole(true);
}

}  // namespace
