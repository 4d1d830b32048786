/*
 * Tests the legal texts, which are found by language and type, and the news page, whose four
 * entries move on by one each week.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <ranges>
#include <regex>

#include "base/DateTime.h"
#include "localserver/documents/LegalTexts.h"
#include "tests/localserver/LocalTown.h"

TEST(LegalTexts, ComeInTheFirstLanguageThatThereIs) {
    // The second case skips xx-XX, for which there is no text, and takes Portuguese from PT-br,
    // before de; an empty list still gives a text.
    for (auto [accepted, beginning] :
         {std::pair("de", "<b>LIZENZVERTRAG"), {"xx-XX, PT-br;q=0.8, de", "<b>CONTRATO"}, {"", "<b>LICENCE"}})
        EXPECT_TRUE(LocalServer::LegalTexts::Get(accepted, "EULA").starts_with(beginning)) << accepted;
}

TEST(LegalTexts, NoLanguageLeadsOutOfTheirFolder) {
    // The language names a folder, so ".." would otherwise reach the English text from outside.
    EXPECT_EQ(LocalServer::LegalTexts::Get("..", "documents/en/EULA"), "");
}

TEST(LegalTexts, AreTranslated) {
    for (const char* language : {"de", "es", "fr", "it", "pl", "pt", "ru", "tr"}) {
        for (const char* type : {"EULA", "ToS", "PP", "CoC"})
            EXPECT_TRUE(LocalServer::LegalTexts::Get(language, type) != LocalServer::LegalTexts::Get("en", type))
                << language << " " << type;
    }
}

TEST(News, OneIsNewEachWeekAndTheOthersKeepTheirDates) {
    LocalTown town;
    auto read = [&] {
        const std::string page = town.Handlers.Answer({.Method = "GET", .Path = "/en/news"}).Body;
        std::vector<std::string> entries;
        // Takes the link and the date of an entry; both must stay the same for it to count as
        // unchanged.
        const std::regex entry("href=\"([^\"]*)\">[^<]*</a></h1><div>([^<]*)");
        for (std::sregex_iterator each(page.begin(), page.end(), entry), end; each != end; ++each)
            entries.push_back(each->str(1) + " of " + each->str(2));
        return entries;
    };
    const std::vector<std::string> before = read();
    DateTime::AdvanceForTest(TimeSpan::FromDays(7));
    const std::vector<std::string> after = read();
    ASSERT_EQ(before.size(), 4u);
    ASSERT_EQ(after.size(), 4u);
    EXPECT_EQ(std::ranges::count(before, after[0]), 0);
    // Three of four remain, each one place further down.
    EXPECT_TRUE(std::ranges::equal(after | std::views::drop(1), before | std::views::take(3)));
}
