/*
 * Checks the text tables in the content folder, most of the time against the en_US table. Read
 * turns one table into a map from key to text, and MarksOf reduces a text to its placeholders and
 * tags, so that languages can be compared whatever their word order. Tests that walk the members
 * of LocalizedLanguage take in a new language without a change. The mechanics and keywords are
 * checked from the other side: their keys come from code and have to exist in English.
 */
#include <algorithm>
#include <map>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"
#include "cards/text/CardKeywords.h"
#include "ui/localisation/LocalizationKeys.h"
#include "ui/localisation/TextTable.h"

namespace {

using Texts = std::map<std::string, std::string>;

// A file that can't be read is noted as a failure and gives an empty table, so the calling test
// goes on with its other languages. The path comes without its extension.
Texts Read(const std::string& path) {
    auto text = Files::Read(Files::Join(Files::ContentFolder(), path + ".json"));
    EXPECT_TRUE(text) << path;
    return text ? Json::Read<Texts>(*text) : Texts();
}

// What the client fills in or draws in place of: {0}, <b>, [var:1,power].
std::vector<std::string> MarksOf(const std::string& text) {
    std::vector<std::string> marks;
    // The search goes on one character behind the opening bracket, not behind the closing one, so
    // a mark inside another is found too.
    for (size_t start = 0; (start = text.find_first_of("{<[", start)) != std::string::npos; start++) {
        // What stands behind a comma is for translators.
        size_t end = text.find_first_of("}>],", start);
        // The end itself is left out: "[var:1,power]" gives "[var:1" and "<b>{0}</b>" gives "<b",
        // "{0" and "</b". Without any end the mark runs to the end of the text.
        std::string mark = text.substr(start, end - start);
        // The forms of a noun belong to one language.
        if (mark.find(":|") == std::string::npos)
            marks.push_back(std::move(mark));
    }
    // Sorting lets a translation move its marks around. Repeated ones are kept, so {0} used twice
    // in English has to stand there twice in the other language.
    std::ranges::sort(marks);
    return marks;
}

}  // namespace

TEST(Texts, TranslationsKeepWhatIsFilledIn) {
    for (auto pathOf : {&TextTables::LoginTablePath, &TextTables::MainTablePath}) {
        Texts english = Read(pathOf(LocalizedLanguage::en_US));
        for (const EnumInfo::Member& language : DescribeEnum(LocalizedLanguage()).Members()) {
            for (const auto& [key, text] : Read(pathOf(static_cast<LocalizedLanguage>(language.Value)))) {
                // Asking first matters, because english[key] would add an empty text for an
                // unknown key and compare with that.
                if (english.contains(key))
                    EXPECT_EQ(MarksOf(text), MarksOf(english[key])) << language.Name << " " << key;
            }
        }
    }
}

TEST(Texts, SaySomething) {
    // Hollow is a text that is empty or all spaces, or one that has an empty pair of quotes
    // anywhere in it, as in: Play "" now.
    auto isHollow = [](const std::string& text) {
        constexpr const char* EmptyQuotes[] = {"«»", "«  »", "„”", "„“", "“”", "\"\""};
        return text.find_first_not_of(' ') == std::string::npos ||
               std::ranges::any_of(EmptyQuotes,
                                   [&](const char* quotes) { return text.find(quotes) != std::string::npos; });
    };
    for (auto pathOf : {&TextTables::LoginTablePath, &TextTables::MainTablePath}) {
        for (const EnumInfo::Member& language : DescribeEnum(LocalizedLanguage()).Members()) {
            // A text that only repeats its key fails as well.
            for (const auto& [key, text] : Read(pathOf(static_cast<LocalizedLanguage>(language.Value)))) {
                // Without an address the sign-on shows no link.
                if (!key.starts_with("login.forgot."))
                    EXPECT_FALSE(isHollow(text) || text == key) << language.Name << " " << key << ": " << text;
            }
        }
    }
}

// "Turno de La vieja Oda": names of computers and of cards begin with an article.
TEST(Texts, NamesWithAnArticleStandBehindNoPreposition) {
    using enum LocalizedLanguage;
    for (LocalizedLanguage language : {de_DE, es_ES, es_MX, fr_FR, it_IT, pt_BR}) {
        Texts texts = Read(TextTables::MainTablePath(language));
        // The name has to open the text or follow a colon: "{0}: turno" and "Turno: {0}" pass,
        // "Turno de {0}" does not. A missing key fails too, as texts[key] then gives an empty
        // text.
        for (const char* key : {"hud.playersTurn", "hud.playersPile", "hud.reconnecting", "customcardpicker.playerturn",
                                "match.tooltip.playersDeckAndHand", "match.failfeedback.playersHandIsFull",
                                "match.failfeedback.playersDeckIsEmpty", "playmat.createdby.description"})
            EXPECT_TRUE(texts[key].starts_with("{0}") || texts[key].find(": {0}") != std::string::npos)
                << ToString(language) << ": " << texts[key];
    }
}

// There the player can't change the language yet, and no other table helps out.
TEST(Texts, TheSignOnSpeaksEveryLanguage) {
    // English decides which keys are needed; a key that only another language has goes unnoticed
    // here.
    Texts english = Read(TextTables::LoginTablePath(LocalizedLanguage::en_US));
    for (const EnumInfo::Member& language : DescribeEnum(LocalizedLanguage()).Members()) {
        Texts texts = Read(TextTables::LoginTablePath(static_cast<LocalizedLanguage>(language.Value)));
        for (const auto& [key, text] : english)
            EXPECT_TRUE(texts.contains(key)) << language.Name << " lacks " << key;
    }
}

TEST(Texts, EveryMechanicIsExplained) {
    Texts english = Read(TextTables::MainTablePath(LocalizedLanguage::en_US));
    for (const EnumInfo::Member& member : DescribeEnum(UIGameMechanicTypes()).Members()) {
        auto mechanic = static_cast<UIGameMechanicTypes>(member.Value);
        std::string title = LocalizationKeys::GetMechanicTitle(mechanic);
        // These three must have no title, and the others must have one. A new member therefore
        // fails until it gets a title or is named here.
        bool hasHelp = mechanic != UIGameMechanicTypes::Generic && mechanic != UIGameMechanicTypes::Additional &&
                       mechanic != UIGameMechanicTypes::Invalid;
        EXPECT_EQ(!title.empty(), hasHelp) << member.Name;
        if (hasHelp) {
            // The title is a key, not yet the words, so it is looked up in the table like the key
            // of the text below.
            EXPECT_TRUE(english.contains(title)) << title;
            EXPECT_TRUE(english.contains(LocalizationKeys::GetMechanicText(mechanic))) << member.Name;
        }
    }
}

TEST(Texts, EveryKeywordIsExplained) {
    Texts english = Read(TextTables::MainTablePath(LocalizedLanguage::en_US));
    for (const CardAttributeHangerData& keyword : CardKeywords::AttributeHangersData()) {
        EXPECT_TRUE(english.contains(keyword.TitleLocKey)) << ToString(keyword.Attr);
        EXPECT_TRUE(english.contains(keyword.TextLocKey)) << ToString(keyword.Attr);
    }
}
