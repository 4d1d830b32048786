/*
 * Turns decks and collections into clipboard codes and back, and checks what becomes of codes that
 * are damaged, too long or random. Writing goes from a loaded deck to the clipboard. Reading goes
 * from text to lists of cards by number of copies, and from there into the open deck, where the
 * usual limits on copies and deck size still hold. A text that isn't a deck code is refused, while
 * a damaged one is used as far as it makes sense.
 */
#include <random>

#include <gtest/gtest.h>

#include "engine/device/Clipboard.h"
#include "tests/support/services/features/TestCollection.h"

using enum ColorSubType;

namespace {

// The expected texts rest on these codes and owned copies. Alternates are written with the code of
// their base card, so `zz` turns up in no result. The ghost has no code and can't be written in a
// deck.
const std::vector<TestCollection::Kind> Cards = {
    {.Name = "wolf", .Code = "aa"},
    {.Name = "wolf in winter", .Regular = 1, .AlternateOf = "wolf", .Code = "zz"},
    {.Name = "bear", .Regular = 1, .Premium = 1, .MaxCopies = 8, .Code = "ab"},
    {.Name = "frog", .Colors = {Agility}, .Regular = 0, .Code = "ac"},
    {.Name = "newt", .Colors = {Endurance}, .Regular = 2, .Code = "ad"},
    {.Name = "hydra", .Colors = {Strength, Agility, Endurance}, .Regular = 0, .Premium = 5, .Code = "ae"},
    {.Name = "ghost"},
};

// The hash must belong to a card of the table above, which holds for decks filled from it.
std::string NameOf(int32_t typeHash) {
    auto card = std::ranges::find(Cards, typeHash, [](const auto& kind) { return TestCollection::Id(kind.Name); });
    return card->Name;
}

// "wolf 2+1, bear 0+1"
std::string LinesOf(const Inventory::Deck& deck) {
    std::string lines;
    for (const auto& line : deck.cards)
        lines += (lines.empty() ? "" : ", ") + NameOf(line.typeHash) + " " + std::to_string(line.numRegular) + "+" +
                 std::to_string(line.numPremium);
    return lines;
}

}  // namespace

TEST(InventoryCodes, DecksAreWrittenByTheNumberOfCopies) {
    struct Case {
        std::vector<TestCollection::Line> Cards;
        // Empty: cannot be written.
        std::string Code;
    };
    // After `KX` comes one group for each number of copies, from one upwards: a two-letter count,
    // then that many card codes. At least three groups are written, empty ones as `AA`. Regular
    // and premium copies are added up, so three each of wolf, bear (1+2) and newt give `AA`, `AA`,
    // `AD` `aa` `ab` `ad`.
    const Case cases[] = {
        {{}, "KXAAAAAA"},
        {{{"wolf", 3}, {"bear", 1, 2}, {"newt", 3}}, "KXAAAAADaaabad"},
        {{{"bear", 5}}, "KXAAAAAAAAABab"},
        {{{"wolf", 2}, {"wolf in winter"}}, "KXABaaABaaAA"},
        {{{"bear", 9}}, ""},
        {{{"ghost"}}, ""},
        {{{"unknown"}}, ""},
    };
    TestCollection player(Cards);
    for (const Case& row : cases) {
        player.Load(Cards, row.Cards);
        // Cleared for each row, so that a failed export, which must leave the clipboard alone,
        // can't pass or fail through the text of the row before.
        Clipboard::SetText("");
        EXPECT_EQ(player.Inventory->ExportDeckToClipboard(player.Deck()), !row.Code.empty()) << row.Code;
        EXPECT_EQ(Clipboard::Text(), row.Code);
    }
}

TEST(InventoryCodes, DecksAreReadAsFarAsTheyAreRight) {
    struct Case {
        const char* What;
        std::string Text;
        bool IsDeck;
        // "aa*1 ab*2"
        std::string Cards = {};
        std::string Name = {};
    };
    const Case cases[] = {
        {"nothing", "", false},
        {"too short", "KXAA", false},
        {"another version", "KYAAAAAA", false},
        {"an empty deck", "KXAAAAAA", true},
        {"once, twice, never thrice, four times", "KXABaaABabAAABad", true, "aa*1 ab*2 ad*4"},
        {"an unknown card", "KXABaaACab??", true, "aa*1"},
        {"a card too few", "KXABaaACab", true, "aa*1"},
        {"a count without cards", "KXABaaAB", true, "aa*1"},
        {"a count of other letters", "KXöABaaAA", true},
        {"a long name", "KXABaaAAAA~123456789012345678901234567890", true, "aa*1", "123456789012345678901234"},
        {"a name with a broken character", "KXAAAAAA~Wölfe \xff", true, "", "Wölfe \uFFFD"},
    };
    TestCollection player(Cards);
    for (const Case& row : cases) {
        const auto deck = player.Inventory->ImportDeckFromString(row.Text);
        ASSERT_EQ(deck.has_value(), row.IsDeck) << row.What;
        if (!deck)
            continue;
        EXPECT_EQ(deck->displayName, row.Name) << row.What;
        std::string read;
        // The index is the number of copies. Starting at zero also reveals cards that were wrongly
        // put there.
        for (size_t copies = 0; copies < deck->cards.size(); copies++) {
            for (int32_t card : deck->cards[copies])
                read += (read.empty() ? "" : " ") + player.Inventory->HashToCodeLookup().at(card) + "*" +
                        std::to_string(copies);
        }
        EXPECT_EQ(read, row.Cards) << row.What;
    }
}

TEST(InventoryCodes, AnEmptyDeckIsFilledFromTheClipboard) {
    struct Case {
        std::string Text;
        std::string Deck;
    };
    // Three bears become 2+1 though only one regular copy is owned, so an import may add cards the
    // player lacks. More copies than allowed are cut down, as the last row shows: it still ends
    // with three wolves.
    const Case cases[] = {
        // Free alternates first, then premium copies.
        {"KXAAAAABaa", "wolf in winter 1+0, wolf 2+0"},
        {"KXAAAAABab", "bear 2+1"},
        // What joins the attributes goes first, also when it is named twice.
        {"KXADacadaeABae", "hydra 0+3, frog 1+0, newt 1+0"},
        {"KXAAAAAAAAAAAAAAABaa", "wolf in winter 1+0, wolf 2+0"},
    };
    TestCollection player(Cards);
    for (const Case& row : cases) {
        player.Deck();
        Clipboard::SetText(row.Text);
        EXPECT_TRUE(player.Inventory->CheckForDeckInClipboard());
        EXPECT_TRUE(player.Inventory->ImportDeckFromClipboard()) << row.Text;
        EXPECT_EQ(LinesOf(player.Deck()), row.Deck) << row.Text;
        EXPECT_EQ(player.Deck().DisplayName(), "deck.defaultName");
        // The same text is neither offered nor read again once the deck is filled.
        EXPECT_FALSE(player.Inventory->CheckForDeckInClipboard());
        EXPECT_FALSE(player.Inventory->ImportDeckFromClipboard());
        player.Inventory->UndoChanges(7);
    }
    // The code with its `~` has 13 characters, so the text has 10241 in all. It is refused for its
    // length, although it starts with a valid code.
    Clipboard::SetText("KXAAAAABaaAA~" + std::string(10241 - 13, 'x'));
    EXPECT_FALSE(player.Inventory->ImportDeckFromClipboard());
    Clipboard::SetText("");
    EXPECT_FALSE(player.Inventory->CheckForDeckInClipboard());
}

TEST(InventoryCodes, CollectionsAreWrittenUpToThreeCopies) {
    struct Case {
        std::vector<TestCollection::Kind> Cards;
        std::string Code;
    };
    // Counts start at `!` here, so `!!` is zero, `!"` one and `!#` two. The first row has no
    // single cards, two pairs (`ab` and `ad`) and one card with three copies. Frog, with no
    // copies, and ghost, without a code, are left out. Four copies are written as three if three
    // is the limit, but can't be written if four are allowed.
    const Case cases[] = {
        {{Cards[0], Cards[1], Cards[2], Cards[3], Cards[4], Cards[6]}, "KX!!!#abad!\"aa"},
        {{{.Name = "wolf", .Regular = 4, .MaxCopies = 4, .Code = "aa"}}, ""},
        {{{.Name = "wolf", .Regular = 4, .MaxCopies = 3, .Code = "aa"}}, "KX!!!!!\"aa"},
    };
    TestCollection player(Cards);
    for (const Case& row : cases) {
        player.Load(row.Cards);
        Clipboard::SetText("");
        EXPECT_EQ(player.Inventory->ExportCollectionToClipboard(), !row.Code.empty());
        EXPECT_EQ(Clipboard::Text(), row.Code);
    }
}

TEST(InventoryCodes, TwoCharactersAreEnoughForEachCountAndCard) {
    EXPECT_EQ(Inventory::CodeToCount(Inventory::CountToCode(8099, true), true), 8099);
    // Two places with 52 letters each make 2704 codes, from index 0 to 2703. The next index gets
    // an empty string, not a third letter.
    EXPECT_EQ(Inventory::GetExportCodeFromIndex(52 * 52 - 1), "ZZ");
    EXPECT_EQ(Inventory::GetExportCodeFromIndex(52 * 52), "");
}

TEST(InventoryCodes, AnyTextFromOutsideIsReadWithoutHarm) {
    TestCollection player(Cards);
    // Without a seed the sequence is the same in each run, so a failure can be repeated.
    std::minstd_rand chance;
    auto below = [&](size_t limit) { return chance() % limit; };
    for (int i = 0; i < 3000; i++) {
        std::string text = "KXADaaabadACacaeABaaABab~Wolf";
        for (size_t changes = 1 + below(6); changes > 0; changes--) {
            size_t position = below(text.size() + 1);
            // Either puts in one byte of any value, possibly at the very end, or cuts the text
            // there, but leaves at least two characters.
            if (below(2) == 0)
                text.insert(position, 1, static_cast<char>(below(256)));
            else
                text.resize(std::max<size_t>(2, position));
        }
        Clipboard::SetText(text);
        player.Deck().cards.clear();
        // The cards were taken out of the list directly, without `RemoveCardFromDeck`, so the deck
        // is opened anew before the import.
        player.Inventory->OpenDeck(7);
        player.Inventory->ImportDeckFromClipboard();
        ASSERT_LE(player.Deck().TotalCardsWithGhosted(), 100);
    }
}
