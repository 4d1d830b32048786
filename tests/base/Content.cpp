/*
 * Tests reading cards from YAML in two stages: ContentNode::Parse turns text into a tree, and
 * ContentReader fills the described fields of a Card from it. Both add to the same list of errors.
 * A text that cannot be parsed gives no tree at all, while a wrong value costs only its own field.
 * The last tests cover empty against null values and randomly damaged texts.
 */
#include <random>

#include <gtest/gtest.h>

#include "base/ContentReader.h"
#include "tests/base/ExampleRecords.h"

using namespace Examples;

namespace {

// Reads a card from a text; `Errors` holds what was wrong with it.
struct ContentTest : testing::Test {
    std::vector<std::string> Errors;

    Card Read(std::string_view text) {
        // Tests read many texts with one fixture, so faults of an earlier text must not be counted
        // again.
        Errors.clear();
        // Fields that the text leaves out keep the defaults of the class, and a text that fails to
        // parse returns this card unchanged.
        Card card;
        if (auto root = ContentNode::Parse(text, "cards.yaml", Errors))
            ContentReader(Errors).ReadFields(*root, Card::StaticClass(), &card, "Wolf");
        return card;
    }
};

constexpr std::string_view FullCard = R"(
Name: Wolf
Rarity: Rare            # a comment
Keywords: Guard | Drain
IsPremium: false
Hash: 18446744073709551615
Weight: 1.5e-1
Flavour: "true"
Tint: "#FF000080"
Turn: [0, 0, 0, 2]
Place: [1, -2, 3.5]
Growth: [[0, 0, 1], [1, 1, 0]]
Cost: {Gold: -9223372036854775808}
OnPlay:
  $type: Examples.Effects.Chain
  Links:
    - {$type: Examples.Effects.Damage, Amount: 3}
    - null
Sets: [3, 1]
Slots:
  - {Lane: 2}
  - Offset: [1, 1]
Names: {Rare: Alpha, Epic: "007"}
Offers: {-5: {Gold: 1}}
)";

}  // namespace

TEST_F(ContentTest, ReadsEveryKindOfValue) {
    Card card = Read(FullCard);
    EXPECT_EQ(Errors, std::vector<std::string>());
    EXPECT_EQ(card.Name, "Wolf");
    EXPECT_EQ(card.Rarity, Rarity::Rare);
    EXPECT_EQ(static_cast<uint32_t>(card.Keywords),
              static_cast<uint32_t>(Keywords::Guard) | static_cast<uint32_t>(Keywords::Drain));
    EXPECT_FALSE(card.IsPremium);
    EXPECT_EQ(card.Level, 1) << "It is not in the text.";
    // The largest number of 64 bits without a sign would not survive a detour through a signed or
    // floating type.
    EXPECT_EQ(card.Hash, UINT64_MAX);
    EXPECT_EQ(card.Weight, 0.15f);
    EXPECT_EQ(card.Flavour, "true");
    // The last pair of digits is the opacity: hexadecimal 80 is 128, out of 255.
    EXPECT_EQ(card.Tint, (Colour{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(card.Turn, (Quaternion{0, 0, 0, 2}));
    EXPECT_EQ(card.Place, Vector3(1, -2, 3.5f));
    EXPECT_EQ(card.Growth.Keys.at(0), (Curve::Key{0, 0, 1}));
    // Its amount is one more than the largest positive number of 64 bits, so reading the digits
    // first and negating afterwards would overflow.
    EXPECT_EQ(card.Cost.Gold, INT64_MIN);
    // Only the first link is asked. The second is null, and the Strength of the whole chain would
    // throw on it.
    EXPECT_EQ(card.OnPlay.As<Effects::Chain>()->Links.at(0)->Strength(), 3);
    EXPECT_EQ(card.OnPlay.As<Effects::Chain>()->Links.size(), 2u);
    EXPECT_EQ(card.Sets, (std::vector{3, 1}));
    // This slot names only its lane, so the offset is the default of Slot.
    EXPECT_EQ(card.Slots.at(0).Offset, (Vector2{0.5f, 0}));
    EXPECT_EQ(card.Slots.at(1).Offset, (Vector2{1, 1}));
    EXPECT_EQ(card.Names, (std::map<Rarity, std::string>{{Rarity::Rare, "Alpha"}, {Rarity::Epic, "007"}}));
    EXPECT_EQ(card.Offers.at(-5).Gold, 1);
}

// The field's type decides what a short text means. Three numbers make a colour with full opacity,
// or a turn given in angles where four would be its components. Null empties a text, and 007
// without quotes keeps its zeros because the field is a text.
TEST_F(ContentTest, ShortFormsOfValues) {
    EXPECT_EQ(Read("Growth: ease-in-out").Growth, Curve::EaseInOut);
    EXPECT_EQ(Read("Tint: [1, 0, 0]").Tint, (Colour{1, 0, 0, 1}));
    EXPECT_EQ(Read("Turn: [0, 90, 0]").Turn, Quaternion::Euler({0, 90, 0}));
    EXPECT_EQ(Read("Name: null").Name, "");
    EXPECT_EQ(Read("Name: 007").Name, "007");
    EXPECT_EQ(Errors, std::vector<std::string>());
}

// Each case holds one fault. The expected words may stand anywhere in the message, since it begins
// with the file's name.
TEST_F(ContentTest, EachFaultIsOneLineAndTheRestIsRead) {
    struct {
        const char* Text;
        const char* Error;
    } cases[] = {
        {"Name:", "Wolf.Name: expected a text, found nothing"},
        // Without quotes, a comment begins there.
        {"Tint: #FF0000", "Wolf.Tint: expected a colour such as [1, 0.5, 0] or \"#FF8000\", found nothing"},
        {"Level: 007", "Wolf.Level: expected a whole number of 8 bits, found \"007\""},
        {"Level: 256", "expected a whole number of 8 bits"},
        {"Level: \"5\"", "expected a whole number of 8 bits"},
        {"Level: null", "expected a whole number of 8 bits, found null"},
        {"Weight: 00.5", "expected a number, found \"00.5\""},
        {"Weight: fast", "expected a number, found \"fast\""},
        {"IsPremium: yes", "expected true or false, found \"yes\""},
        {"Colour: red", "Wolf.Colour: Examples.Card has no such field"},
        {"Rarity: rare", "expected a member of Rarity, found \"rare\""},
        {"Rarity: \"\"", "expected a member of Rarity"},
        {"Keywords: Guard | Fly", "expected a member of Keywords"},
        {"Place: [1, 2]", "expected a list of 3 numbers, found a list of 2"},
        {"Growth: bouncy", "expected a curve's name or its points"},
        {"Cost: 5", "Wolf.Cost: expected a map, found \"5\""},
        {"Sets: [1, x]", "Wolf.Sets[1]: expected a whole number of 32 bits"},
        {"Stats: [1, 2, 3, 4]", "expected at most 3 entries"},
        {"OnPlay: {Target: me}", "a value of class Examples.Effect cannot stand here"},
        {"OnPlay: {$type: Fireball}", "expected a class of Examples.Effect, found \"Fireball\""},
        {"Names: {Mythic: x}", "Wolf.Names.Mythic: expected a member of Rarity"},
        {"Sets: [1]\nSets: [2]", "cards.yaml:2: Sets: the name stands here for the second time"},
    };
    for (auto& [text, expected] : cases) {
        // The added line proves that reading goes on after the fault.
        Card card = Read(std::string(text) + "\nOdds: 0.25");
        EXPECT_EQ(Errors.size(), 1u) << text;
        EXPECT_NE(Errors.at(0).find(expected), std::string::npos) << text << "\n" << Errors.at(0);
        EXPECT_TRUE(Errors.at(0).starts_with("cards.yaml:")) << Errors.at(0);
        EXPECT_EQ(card.Odds, 0.25) << text;
        // A refused number must leave the default alone: 256 may not be cut down to 0, nor 007 be
        // taken as 7.
        EXPECT_EQ(card.Level, 1) << text;
    }
}

TEST_F(ContentTest, FilesThatCannotBeReadAreOneLine) {
    struct {
        // A std::string, because one of the texts has a zero byte inside, and a plain C string
        // would end there.
        std::string Text;
        const char* Error;
    } cases[] = {
        {"a: 1\n b: 2", "cards.yaml:2: "},
        {"a: [1, 2", "cards.yaml:1: "},
        {"a: &x 1\nb: *x", "cards.yaml:2: names for parts of the file"},
        {"a: 1\n---\nb: 2", "expected one document only"},
        {std::string(ContentNode::MostDepth + 1, '['), "nested too deeply"},
        {std::string("a: 1\0", 5), "expected a text in UTF-8"},
        {"a: \xFF", "expected a text in UTF-8"},
    };
    for (auto& [text, expected] : cases) {
        Errors.clear();
        EXPECT_FALSE(ContentNode::Parse(text, "cards.yaml", Errors)) << text;
        // This has to stop the test when it fails, as the next line reads the first error.
        ASSERT_EQ(Errors.size(), 1u) << text;
        EXPECT_NE(Errors[0].find(expected), std::string::npos) << Errors[0];
    }
}

// A key with no value gives Nothing, while null or ~ gives None. The reader needs the difference:
// Name: is a fault, but Name: null is an empty text.
TEST_F(ContentTest, NothingAndNullAreToldApart) {
    auto root = ContentNode::Parse("a:\nnull: 1\nb: null\nc: ~\nd:\ne: {x: , y: null}\nf:\n", "cards.yaml", Errors);
    std::vector<ContentKind> kinds;
    for (const ContentNode& entry : root->Entries)
        kinds.push_back(entry.Kind);
    using enum ContentKind;
    EXPECT_EQ(kinds, (std::vector{Nothing, Text, None, None, Nothing, Map, Nothing}));
    EXPECT_EQ(root->Find("e")->Entries.at(0).Kind, ContentKind::Nothing);
    EXPECT_EQ(root->Find("e")->Entries.at(1).Kind, ContentKind::None);
    EXPECT_EQ(root->Find("f")->Line, 7);
    // The entry named null is still in the tree as a Text, so this fault is reported without
    // refusing the file.
    EXPECT_EQ(Errors.size(), 1u);  // a key named null
}

// Whatever comes of it: nothing may crash.
TEST_F(ContentTest, DamagedFilesAreReadOrRefused) {
    constexpr char Telling[] = "{}[]\",:-#&*!|>'%@`? \n\t";
    // The fixed seed lets a round that fails come back in the next run.
    std::mt19937 random(1);
    for (int round = 0; round < 500; round++) {
        std::string damaged(FullCard);
        // One to four changes are made to a good card. Each either overwrites a byte with a
        // character that matters to YAML or inserts up to 29 characters of the card itself, so
        // much of the text stays readable and the damage reaches the field reader too.
        for (size_t changes = random() % 4 + 1; changes > 0; changes--) {
            size_t place = random() % damaged.size();
            if (random() % 2)
                damaged[place] = Telling[random() % std::size(Telling)];
            else
                damaged.insert(place, FullCard.substr(random() % FullCard.size(), random() % 30));
        }
        Read(damaged);
    }
}
