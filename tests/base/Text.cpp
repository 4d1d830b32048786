/*
 * Pins down how UTF-8 text is counted, cut, repaired, changed in case, ordered, searched and
 * parsed. Tables of cases carry the rules that vary by language. The search form is checked
 * chiefly by comparing two spellings with each other, not against a fixed result.
 */
#include "base/Text.h"

#include <gtest/gtest.h>

#include "base/TextSearch.h"

namespace {

TEST(Text, CountsAndCutsCharacters) {
    // Code points count, not bytes: four letters, the space and the turtle make 6 out of 12 bytes.
    EXPECT_EQ(Text::Length("żółw 🐢"), 6);
    EXPECT_EQ(Text::First("żółw 🐢", 2), "żó");
    EXPECT_EQ(Text::First("ab", 5), "ab");
    EXPECT_EQ(Text::ToCharacters("ż🐢"), U"ż🐢");
    // A lone surrogate is no character and comes out as U+FFFD.
    EXPECT_EQ(Text::FromCharacters(U"ż🐢\xD800"), "ż🐢\uFFFD");
}

TEST(Text, RepairsWhatIsNoText) {
    EXPECT_EQ(Text::MakeValid("żółw"), "żółw");
    // FF never occurs in UTF-8, and C5 opens a pair that the end of the text cuts off. The literal
    // is split because the b would otherwise be read as another hex digit.
    EXPECT_EQ(Text::MakeValid("a\xFF"
                              "b\xC5"),
              "a\uFFFDb\uFFFD");
    // An overlong spelling of the slash: each of its two bytes gets a U+FFFD of its own.
    EXPECT_EQ(Text::MakeValid("\xC0\xAF"), "\uFFFD\uFFFD");
}

TEST(Text, ChangesCaseByLanguage) {
    struct {
        const char *Language, *Text, *Lower, *Upper;
    } cases[] = {
        {"", "Title I ÉÑ", "title i éñ", "TITLE I ÉÑ"},
        {"tr", "Iİ iı", "ıi iı", "Iİ İI"},
        {"de", "Straße", "straße", "STRASSE"},
        {"ru", "Жук", "жук", "ЖУК"},
        {"pl", "Żółw", "żółw", "ŻÓŁW"},
        {"ja", "カード A", "カード a", "カード A"},
    };
    for (auto& [language, text, lower, upper] : cases) {
        EXPECT_EQ(Text::ToLower(text, language), lower);
        EXPECT_EQ(Text::ToUpper(text, language), upper);
    }
    EXPECT_EQ(Text::ToLower("ABC ŻÓŁW I"), "abc żółw i");
    EXPECT_EQ(Text::ToUpper("abc żółw i"), "ABC ŻÓŁW I");
    // One ß has to match two letters here, so comparing letter by letter would not do.
    EXPECT_TRUE(Text::EqualIgnoringCase("ŻÓŁW straße", "żółw STRASSE"));
    EXPECT_FALSE(Text::EqualIgnoringCase("card", "cards"));
}

TEST(Text, ComparesAsReadersExpect) {
    struct {
        const char *Language, *First, *Second;
    } cases[] = {
        {"en", "apple", "Banana"},  {"fr", "côte", "coter"}, {"de", "Äpfel", "Zebra"}, {"es", "nube", "ñu"},
        {"es", "ñu", "oso"},        {"es_MX", "ñu", "oso"},  {"pl", "luk", "łuk"},     {"pl", "łuk", "mak"},
        {"pt_BR", "ação", "acima"}, {"ru", "ёж", "жук"},     {"it", "è", "f"},         {"ja", "あ", "い"},
        {"tr", "ısı", "isim"},
    };
    for (auto& [language, first, second] : cases) {
        EXPECT_LT(Text::Compare(first, second, language), 0) << language << " " << first;
        EXPECT_GT(Text::Compare(second, first, language), 0) << language << " " << first;
    }
    EXPECT_EQ(Text::Compare("same", "same", "en"), 0);
}

TEST(Text, IsFoundAsPeopleTypeIt) {
    struct {
        const char *Written, *Typed;
    } cases[] = {
        {"Bull's Breath", "bulls breath"},
        {"−1/−1", "-1/-1"},
        {"Bœuf d’été", "boeuf dete"},
        {"Süßer Ofen", "susser ofen"},
        {"Dragón", "DRAGON"},
        {"Carroça", "carroca"},
        {"Però", "pero"},
        {"Żmij", "zmij"},
        {"Козёл", "козел"},
        {"IŞIK ışık İrem", "isik isik irem"},
        {"Łukasz", "lukasz"},
        {"Taschen\u00ADdieb", "taschendieb"},
        {"Un\u00A0deux", "un deux"},
        {"José", "Jose\u0301"},
    };
    for (auto& [written, typed] : cases)
        EXPECT_EQ(TextSearch::Simplify(written), TextSearch::Simplify(typed)) << TextSearch::Simplify(written);
    // й is a letter of its own and keeps its mark, whereas the ё above is folded into е.
    EXPECT_NE(TextSearch::Simplify("край"), TextSearch::Simplify("краи"));
    // The soft hyphen goes, and the no-break space and the minus sign become what a keyboard
    // gives, but the accent stays, unlike in Simplify.
    EXPECT_EQ(TextSearch::ToTyped("Abscheu\u00ADlichkeit\u00A0−1 É", "de"), "abscheulichkeit -1 é");
    EXPECT_EQ(TextSearch::ToTyped("IŞIK", "tr"), "ışık");
}

TEST(Text, TakesTextsApartAndPutsThemTogether) {
    EXPECT_EQ(Text::Trim(" \t\u3000żółw a\u00A0\n"), "żółw a");
    EXPECT_EQ(Text::Trim(" \n"), "");
    // Empty pieces are kept: three commas give four pieces.
    EXPECT_EQ(Text::Split(",a,,b", ','), (std::vector<std::string>{"", "a", "", "b"}));
    EXPECT_EQ(Text::Join({"a", "", "b"}, ", "), "a, , b");
    // What was put in is not searched again: the first aa becomes aab, and the search goes on at
    // the third a.
    EXPECT_EQ(Text::Replace("aaa b", "aa", "aab"), "aaba b");
    EXPECT_EQ(Text::Replace("aaa", "", "b"), "aaa");
}

TEST(Text, ReadsOnlyWholeNumbersInRange) {
    EXPECT_EQ(Text::ToInt("-2147483648"), INT32_MIN);
    EXPECT_EQ(Text::ToInt64("9223372036854775807"), INT64_MAX);
    EXPECT_EQ(Text::ToDouble("-2.5e3"), -2500);
    for (const char* text : {"", " 1", "1x", "2147483648", "1.0", "0x1"})
        EXPECT_FALSE(Text::ToInt(text)) << text;
    // 1e999 lies beyond the range of a double and is refused instead of becoming infinite.
    for (const char* text : {"", "1,5", "nan", "inf", "1e999"})
        EXPECT_FALSE(Text::ToDouble(text)) << text;
}

}  // namespace
