/*
 * Writes records as JSON, reads them back and compares texts, fields or messages. FullCard
 * supplies a card with values at the edges of their types, used for the round trip and again as
 * raw material for damaged texts. ErrorOf turns a Json::Error into its message, so that tests of
 * faults can compare texts. Alongside the typed reader and writer, JsonValue is tested for texts
 * whose shape no record describes.
 */
#include "base/Json.h"

#include <cmath>
#include <limits>
#include <random>

#include <gtest/gtest.h>

#include "base/JsonFile.h"
#include "base/JsonValue.h"
#include "base/Values.h"
#include "tests/base/ExampleRecords.h"

using namespace Examples;
using namespace std::string_view_literals;

namespace {

// Other exceptions than Json::Error pass through and fail the test, so a reader that throws
// anything else is noticed.
template <class Action>
std::string ErrorOf(Action action) {
    try {
        action();
    } catch (const Json::Error& error) {
        return error.what();
    }
    return "no error";
}

Card FullCard() {
    Card card;
    card.Name = "Wolf \"Grey\"\n";
    card.Rarity = Rarity::Epic;
    card.Keywords = static_cast<Keywords>(3);
    // Neither this nor the lowest int64_t below would survive a detour over double, which holds
    // whole numbers exactly only up to 2^53.
    card.Hash = std::numeric_limits<uint64_t>::max();
    card.Weight = 0.1f;
    card.Odds = 1.0 / 3;
    card.Flavour = "Ж€😀";
    card.Growth.Keys = {{0, 1, 2}, {1, 0, -2.5f}};
    card.Cost.Gold = std::numeric_limits<int64_t>::min();
    auto chain = Make<Effects::Chain>();
    chain->Links.push_back(Make<Effects::Damage>());
    card.OnPlay = chain;
    card.Sets = {1, 2};
    card.Slots.resize(2);
    card.Names[Rarity::Rare] = "Alpha";
    card.Offers[-5].Gold = 50;
    return card;
}

}  // namespace

TEST(Json, WritesFieldsInOrderWithTheBasesFirst) {
    auto damage = Make<Effects::Damage>();
    EXPECT_EQ(Json::Write(damage), R"({"Target":"enemy","Amount":2})");
    // Held as an Effect, the record must name its own class, or a reader could not know what to
    // make. Above, the pointer's type already says it.
    EXPECT_EQ(Json::Write(Ptr<Effect>(damage)), R"({"$type":"Examples.Effects.Damage","Target":"enemy","Amount":2})");
    EXPECT_EQ(Json::Write(std::vector<Slot>(1), {.Indented = true}),
              "[\n  {\n    \"Lane\": 1,\n    \"Offset\": [\n      0.5,\n      0.0\n    ]\n  }\n]");
}

TEST(Json, EverythingReadsBackAsItWasWritten) {
    Card card = FullCard();
    for (Json::WriteOptions options : {Json::WriteOptions(),
                                       {.Indented = true, .SerializeEnumsAsInteger = true},
                                       {.AsciiOnly = true, .SkipMissing = true}}) {
        std::string text = Json::Write(card, options);
        auto read = Json::Read<Card>(text);
        // Writing again with the same options must give the same text, which also covers fields
        // that EqualFields might treat leniently, and the effects, which are swapped below.
        EXPECT_EQ(Json::Write(read, options), text);
        EXPECT_EQ(read.OnPlay->Strength(), 2);
        // Records only equal themselves.
        read.OnPlay = card.OnPlay;
        EXPECT_TRUE(Values::EqualFields(Card::StaticClass(), &card, &read)) << text;
    }
}

TEST(Json, OptionsForBackendRecords) {
    std::map<std::string, std::optional<std::string>> texts{{"a", std::nullopt}, {"b", "é"}};
    EXPECT_EQ(Json::Write(texts), R"({"a":null,"b":"é"})");
    EXPECT_EQ(Json::Write(texts, {.MissingTextAsEmpty = true, .AsciiOnly = true}), R"({"a":"","b":"\u00e9"})");
    // 99 belongs to no member, so it is written as a number instead of failing.
    EXPECT_EQ(Json::Write(std::vector{Rarity::Rare, static_cast<Rarity>(99)}), R"(["Rare",99])");
    EXPECT_EQ(Json::Write(std::vector{Rarity::Rare}, {.SerializeEnumsAsInteger = true}), "[11]");
    // A whole float keeps its ".0", and others get the fewest digits that read back to the same
    // float: 0.1 and not 0.100000001.
    EXPECT_EQ(Json::Write(std::vector{25.0f, 0.1f, 1e-7f, 3e9f}), "[25.0,0.1,1e-07,3e+09]");
    // The byte 7F and the slash stay as they are. FF can't occur in UTF-8 and becomes the
    // replacement character, here as an escape because of the second argument.
    EXPECT_EQ(Json::Quote("\x01\x7F\t/\xFF", true), "\"\\u0001\x7F\\t/\\ufffd\"");
}

TEST(Json, AbsentKeysKeepWhatIsThereAndUnknownOnesAreIgnored) {
    // Colour is no field of Card, so its whole value is skipped. The "]" inside quotes must not be
    // taken for the end of the list.
    auto card = Json::Read<Card>(R"( {"Level" : 4, "Colour": [{"x": ["]", {}]}, -1.5e3, null, true], "Sets": [7]} )");
    EXPECT_EQ(card.Level, 4);
    EXPECT_EQ(card.Name, "unnamed");
    EXPECT_EQ(card.Sets, std::vector{7});

    card.OnPlay = Make<Effects::Damage>();
    Ptr<Effect> before = card.OnPlay;
    // The class is found although its name has one more part in front than the name that Write
    // gives it.
    Json::ReadInto(card, R"({"OnPlay": {"$type": "QUVRA.Examples.Effects.Damage", "Amount": 5}, "TimesPlayed": 3})");
    EXPECT_EQ(card.Level, 4);
    // The text says 3, but this field is not read from JSON.
    EXPECT_EQ(card.TimesPlayed, 0);
    EXPECT_EQ(card.OnPlay->Strength(), 5);
    // ReadInto makes a new Damage with 5 instead of changing the old one, which keeps its 2.
    EXPECT_EQ(before->Strength(), 2);  // others may still hold the old record
}

TEST(Json, NullMakesNoneOrZero) {
    auto card = Json::Read<Card>(R"({"Name":null,"Rarity":null,"IsPremium":null,"Flavour":null,"Weight":null})");
    EXPECT_EQ(card.Name, "");
    EXPECT_EQ(card.Rarity, Rarity::None);
    EXPECT_FALSE(card.IsPremium);
    EXPECT_EQ(card.Weight, 0);
    EXPECT_FALSE(Json::Read<Ptr<Card>>("null"));
    // Null entries are dropped from a list of pointers: of five entries the two objects stay.
    EXPECT_EQ(Json::Read<std::vector<Ptr<Card>>>("[null, {}, null, null, {}]").size(), 2u);
}

TEST(Json, AcceptsWhatOtherWritersProduce) {
    // Members are found by name in either case, or by number, also when it is written as 11.0.
    EXPECT_EQ(Json::Read<std::vector<Rarity>>(R"(["Rare", "rare", 11, 11.0, -3])"),
              (std::vector{Rarity::Rare, Rarity::Rare, Rarity::Rare, Rarity::Rare, Rarity::Epic}));
    // Both ends of int64_t must come out exactly, so they can't be read by way of double. 1e3
    // counts as a whole number.
    EXPECT_EQ(
        Json::Read<std::vector<int64_t>>("[9223372036854775807, -9223372036854775808, 1e3, -0]"),
        (std::vector<int64_t>{std::numeric_limits<int64_t>::max(), std::numeric_limits<int64_t>::min(), 1000, 0}));
    EXPECT_EQ(Json::Read<Vector3>(R"({"y": 2, "x": 1})"), Vector3(1, 2, 0));
    // Too small a number becomes 0, whereas one too large, such as 1e39 for a float, is an error.
    EXPECT_EQ(Json::Read<float>("1e-50"), 0);
    EXPECT_EQ(Json::Read<double>("0." + std::string(400, '0') + "1"), 0);
    EXPECT_TRUE(std::isinf(Json::Read<float>(Json::Write(-std::numeric_limits<float>::infinity()))));
    // The three bytes in front are the UTF-8 byte order mark, which is skipped.
    EXPECT_EQ(Json::Read<int>("\xEF\xBB\xBF 5"), 5);
    // Of two equal names the later one wins. The text needs its sv, since a plain literal would
    // end at the first zero byte and leave no rest to ignore.
    EXPECT_EQ(Json::Read<Slot>("{\"Lane\":2,\"Lane\":3}\0\0rest"sv, {.IgnoreRest = true}).Lane, 3);
}

TEST(Json, WhatIsNoCharacterIsReplaced) {
    // Two escapes that form a surrogate pair give one character, and a lone half gives one U+FFFD.
    // In raw bytes, a sequence that breaks off, like E2 82, is replaced once as a whole. Bytes
    // that can't begin or continue a character are replaced one by one: ED A0 80, a surrogate in
    // UTF-8, gives three.
    struct {
        const char* Written;
        std::string Read;
    } cases[] = {
        {R"("\u00e9\ud83d\ude00\/")", "é😀/"},
        {R"("a\ud83d")", "a\uFFFD"},
        {R"("\ud83d\u0041\ude00")", "\uFFFDA\uFFFD"},
        {"\"\xC3\xA9 \xC3 \xE2\x82 \xED\xA0\x80\"", "é \uFFFD \uFFFD \uFFFD\uFFFD\uFFFD"},
        {"\"\xC0\x80\xF5\"", "\uFFFD\uFFFD\uFFFD"},
        {R"("a\u0000b")", std::string("a\0b", 3)},
    };
    for (auto& [written, read] : cases)
        EXPECT_EQ(Json::Read<std::string>(written), read) << written;
}

// Columns count characters from 1, not bytes: in the second case é takes one column, which puts
// 300 at column 19. The expected texts are searched for within the message, so most rows leave out
// the line or the field.
TEST(Json, FaultsNameTheirPlace) {
    struct {
        const char* Text;
        const char* Error;
    } cases[] = {
        {"", "Line 1, column 1: expected a value"},
        {"{\n \"é\": 1, \"Level\": 300}", "Line 2, column 19: the number is out of range, at or after the field Level"},
        {R"({"Level": 1.5})", "column 11: expected a whole number"},
        {R"({"Level": "1"})", "column 11: expected a number"},
        {R"({"Level": 01})", "column 11: a number must not begin with 0"},
        {R"({"Level": 1,})", "column 13: expected a name in quotes"},
        {R"({"Level": 1 "Name": ""})", "column 13: expected , or }"},
        {R"({"Level": 1} x)", "column 14: expected the end of the text"},
        {R"({"Level" 1})", "column 10: expected :"},
        {R"({"Name": 5})", "column 10: expected a text"},
        {R"({"Name": "a)", "column 10: the text has no end"},
        {"{\"Name\": \"a\nb\"}", "column 12: a control character must be written as an escape"},
        {R"({"Name": "\x"})", "column 11: unknown escape"},
        {R"({"Name": "\u12g4"})", "column 13: expected four hexadecimal digits"},
        {R"({"IsPremium": tru})", "column 15: expected true"},
        {R"({"Weight": 1e39})", "column 12: the number is out of range"},
        {R"({"Weight": 1.})", "column 12: expected a number"},
        {R"({"Rarity": "Mythic"})", "column 12: expected a member of Rarity"},
        {R"({"Stats": [1,2,3,4]})", "column 18: expected at most 3 entries"},
        {R"({"Place": [1,2]})", "expected 3 numbers"},
        {R"({"Names": {"Mythic": ""}})", "the name before it is no key of this map"},
        {R"({"OnPlay": {}})", "the class Examples.Effect cannot stand here"},
        {R"({"OnPlay": {"$type": "Examples.Card"}})", "column 22: expected the name of a class of Examples.Effect"},
        {R"({"OnPlay": {"$type": "Examples.Effects.Damage", "$type": ""}})", "$type must come first"},
    };
    for (auto& [text, expected] : cases) {
        std::string error = ErrorOf([&] { Json::Read<Card>(text); });
        EXPECT_NE(error.find(expected), std::string::npos) << text << "\n" << error;
    }
}

// No file and a file with null both give nullopt, so a caller can't tell them apart. Text that
// breaks off throws instead.
TEST(Json, AMissingFileIsNoneAndABrokenOneAnError) {
    const std::string path = Files::Join(testing::TempDir(), "numbers.json");
    const auto load = [&] { return Json::LoadJSONFile<std::vector<int32_t>>(path); };
    EXPECT_EQ(load(), std::nullopt);
    ASSERT_TRUE(Files::Write(path, "[1, 2]"));
    EXPECT_EQ(load(), (std::vector{1, 2}));
    ASSERT_TRUE(Files::Write(path, "null"));
    EXPECT_EQ(load(), std::nullopt);
    ASSERT_TRUE(Files::Write(path, "[1, "));
    EXPECT_THROW(load(), Json::Error);
    // The first load above expects no file, so one left behind would fail the next run in the same
    // folder.
    Files::Delete(path);
}

TEST(Json, DepthAndSizeAreLimited) {
    constexpr int Most = Json::ReadOptions().MostDepth;
    // Exactly as deep as allowed. The one pair of brackets added below is what makes the parser
    // refuse.
    const std::string allowed = std::string(Most, '[') + std::string(Most, ']');
    EXPECT_NE(ErrorOf([&] { JsonValue::Parse("[" + allowed + "]"); }).find("nested too deeply"), std::string::npos);
    EXPECT_EQ(ErrorOf([&] { JsonValue::Parse(allowed); }), "no error");
    EXPECT_NE(ErrorOf([&] { JsonValue::Parse("12345", {.MostBytes = 4}); }).find("5 bytes"), std::string::npos);

    auto chain = Make<Effects::Chain>();
    // A record that holds itself would be written without end, so the writer has to give up with
    // an error.
    chain->Links.push_back(chain);
    EXPECT_NE(ErrorOf([&] { Json::Write(chain); }).find("may hold itself"), std::string::npos);
    // Opens the ring again, so that the chain no longer holds itself when the test lets go of it.
    chain->Links.clear();
}

TEST(JsonValue, ReadsAndBuildsTextsOfAnyShape) {
    std::string text = R"({"b":[1,2.5,"x",null,true],"a":{"n":-9223372036854775808}})";
    JsonValue value = JsonValue::Parse(text);
    // Members keep the order of the text: b stays before a.
    EXPECT_EQ(value.Write(), text);
    EXPECT_EQ(value["b"][1].AsDouble(), 2.5);
    // 2.5 is not cut to 2: a value that is no whole number gives the fallback, as does a list
    // asked for its text below.
    EXPECT_EQ(value["b"][1].AsInt(7), 7);
    EXPECT_EQ(value["b"][2].AsText(), "x");
    EXPECT_EQ(value["a"]["n"].AsInt(), std::numeric_limits<int64_t>::min());
    // An index behind the end gives a null value, and so does a member of that, so a long path can
    // be followed without checks between.
    EXPECT_TRUE(value["b"][9]["c"].IsNull());
    EXPECT_EQ(value["b"].AsText("none"), "none");
    EXPECT_EQ(value["b"].Size(), 5u);

    JsonValue built;
    // Set and Append return the value they were called on, whereas Member returns the inner one,
    // creating it here. That is why flag ends up in inner and not beside list.
    built.Set("list", JsonValue().Append(1).Append("two")).Member("inner").Set("flag", false);
    EXPECT_EQ(built.Write(), R"({"list":[1,"two"],"inner":{"flag":false}})");
    EXPECT_EQ(JsonValue::Parse(built.Write()), built);
}

TEST(Json, DamagedTextsAreReadOrRefused) {
    const std::string text = Json::Write(FullCard(), {.AsciiOnly = true});
    constexpr char Telling[] = "{}[]\",:\\0-.e9\xC3\x01";
    // A fixed seed, so that a failing round fails again in the next run.
    std::mt19937 random(1);
    for (int round = 0; round < 3000; round++) {
        std::string damaged = text;
        // One to four changes: a byte replaced, up to eight erased, or up to 29 from the original
        // inserted. Erasing takes so little that the text can't become empty, which the remainder
        // below relies on.
        for (size_t changes = random() % 4 + 1; changes > 0; changes--) {
            size_t place = random() % damaged.size();
            switch (random() % 3) {
                case 0:
                    // std::size counts the terminator of the literal too, so a zero byte is among
                    // the replacements.
                    damaged[place] = Telling[random() % std::size(Telling)];
                    break;
                case 1:
                    damaged.erase(place, random() % 9);
                    break;
                default:
                    damaged.insert(place, text, random() % text.size(), random() % 30);
            }
        }
        // From a copy without a terminator, so that the sanitizers see reads behind the end.
        std::vector<char> exact(damaged.begin(), damaged.end());
        std::string_view view(exact.data(), exact.size());
        // What the typed reader accepts, the general parser must accept as well. The reverse is
        // not asked, because sound JSON need not fit a Card.
        if (ErrorOf([&] { Json::Read<Card>(view); }) == "no error")
            EXPECT_EQ(ErrorOf([&] { JsonValue::Parse(view); }), "no error") << damaged;
    }
}
