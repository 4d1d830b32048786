/*
 * Checks the rules of a deck: when it is valid, which cards it takes, how it counts them, what an
 * event changes and which name it shows. The tests load a deck from card names and copies, open it
 * through `player.Deck()`, and change it through the inventory. Copies beyond what the player owns
 * are ghosted: they take up room in the deck but don't help to make it valid, unless an event
 * allows unowned cards. Loading a deck and changing it card by card must lead to the same counts.
 */
#include "services/features/collection/InventoryDeck.h"

#include <gtest/gtest.h>

#include "services/core/neighbours/ClientTexts.h"
#include "services/features/matches/Events.h"
#include "tests/support/services/features/TestCollection.h"

using enum ColorSubType;

namespace {

// A limit of 99 copies keeps the copy rule out of the way in tests of size and attributes. The
// wolves and the king have low limits and costs for the tests of those.
const std::vector<TestCollection::Kind> Cards = {
    {.Name = "red", .Colors = {Strength}, .Regular = 30, .MaxCopies = 99},
    {.Name = "blue", .Colors = {Intelligence}, .Regular = 75, .MaxCopies = 99},
    {.Name = "green", .Colors = {Agility}, .Regular = 99, .MaxCopies = 99},
    {.Name = "grey", .Colors = {Neutral}, .Regular = 99, .MaxCopies = 99},
    {.Name = "red blue green", .Colors = {Strength, Intelligence, Agility}, .MaxCopies = 99},
    {.Name = "red green violet", .Colors = {Strength, Agility, Endurance}, .MaxCopies = 99},
    {.Name = "wolf", .Regular = 2, .Premium = 1, .Cost = 4},
    {.Name = "wolf in winter", .Regular = 1, .AlternateOf = "wolf", .Cost = 4},
    {.Name = "king", .Colors = {Neutral}, .Regular = 1, .MaxCopies = 1, .Cost = 45},
};

}  // namespace

TEST(InventoryDeck, IsValidFromItsSizeOnAndWithACardThatJoinsThreeAttributes) {
    struct Case {
        std::vector<TestCollection::Line> Cards;
        int32_t Minimum;
        bool IsValid;
    };
    // The minimum is 50 cards, or 75 once the deck has three attributes. Fifty red cards fail
    // because only 30 are owned. With one joining card, 59 blue ones make 60 and are too few,
    // while 74 make 75 and are enough.
    const Case cases[] = {
        {{{"red", 30}, {"grey", 19}}, 50, false},
        {{{"red", 30}, {"grey", 20}}, 50, true},
        // Cards that the player doesn't own are no help.
        {{{"red", 50}}, 50, false},
        {{{"blue", 59}, {"red blue green", 1}}, 75, false},
        {{{"blue", 74}, {"red blue green", 1}}, 75, true},
        // Large enough, but no card joins the three.
        {{{"blue", 50}, {"red", 15}, {"green", 20}}, 75, false},
    };
    TestCollection player(Cards);
    for (const Case& row : cases) {
        player.Load(Cards, row.Cards);
        // The difference of the pointers is the index of the row, which tells a failure apart from
        // those of the other rows.
        EXPECT_EQ(player.Deck().MinimumRequiredCards(), row.Minimum) << &row - cases;
        EXPECT_EQ(player.Deck().isValid, row.IsValid) << &row - cases;
    }
    // Of the last row.
    EXPECT_EQ(player.Deck().colorCountDictionary,
              (std::map<ColorSubType, int32_t>{{Strength, 15}, {Intelligence, 50}, {Agility, 20}}));
}

TEST(InventoryDeck, TakesOnlyWhatFits) {
    struct Case {
        std::vector<TestCollection::Line> Cards;
        std::string Addition;
        // By the rules for editing, where a third attribute needs a card in the deck that joins
        // all three.
        bool IsAllowed;
        // With `ignoreTriColorRules`, which lets a third attribute in before its joining card. A
        // fourth attribute, the size of the deck and the limits on copies are still enforced.
        bool IsAllowedInImports;
    };
    // The joining card itself may bring the third attribute, and green fits after it. An alternate
    // shares the limit of its base card: two wolves and one in winter make three, so a fourth is
    // refused.
    const Case cases[] = {
        {{{"grey"}}, "red", true, true},
        {{{"red"}, {"blue"}}, "green", false, true},
        {{{"red"}, {"blue"}}, "grey", true, true},
        {{{"red"}, {"blue"}}, "red blue green", true, true},
        {{{"red"}, {"blue"}}, "red green violet", false, false},
        {{{"red blue green"}}, "green", true, true},
        {{{"red blue green"}}, "red green violet", false, false},
        // A deck holds a hundred cards.
        {{{"red", 99}}, "red blue green", true, true},
        {{{"grey", 99}, {"king"}}, "red", false, false},
        {{{"wolf", 1, 1}}, "wolf in winter", true, true},
        {{{"wolf", 1, 1}, {"wolf in winter"}}, "wolf", false, false},
        {{{"king"}}, "king", false, false},
    };
    TestCollection player(Cards);
    for (const Case& row : cases) {
        player.Load(Cards, row.Cards);
        // Opens it for editing.
        player.Deck();
        // Asked before the card is added, since the addition would change the answer.
        EXPECT_EQ(player[row.Addition].IsValidInDeck(), row.IsAllowed) << row.Addition << " in row " << &row - cases;
        EXPECT_EQ(player.Add(row.Addition, {.ignoreTriColorRules = true}), row.IsAllowedInImports)
            << row.Addition << " in row " << &row - cases;
        player.Inventory->UndoChanges(7);
    }
}

TEST(InventoryDeck, CountsWhatIsAddedAndRemovedLikeWhatWasThere) {
    TestCollection player(Cards, {{"wolf", 3, 1}, {"king"}});
    auto counts = [&] {
        const Inventory::Deck& deck = player.Deck();
        // The tuple holds copies, so `before` stays as it is while the deck changes.
        return std::tuple(deck.magicaHistogram, deck.trackedSubTypeHistogram, deck.colorCountDictionary,
                          deck.neutralColorCount, deck.TotalCardsOwned(), deck.TotalCardsWithGhosted());
    };
    const auto before = counts();
    // The deck has 3+1 wolves at cost 4, but the player owns 2+1, so three are counted and one
    // regular copy is ghosted. With the king that makes four owned cards and five in all.
    EXPECT_EQ(player.Deck().magicaHistogram[4], 3);
    EXPECT_EQ(player.Deck().magicaHistogram[29], 1) << "The last column has all that cost more, too.";
    EXPECT_EQ(player.Deck().TotalCardsOwned(), 4);
    EXPECT_EQ(player.Deck().TotalCardsWithGhosted(), 5);
    // Asked of the alternate, this counts the copies of the base card too.
    EXPECT_EQ(player["wolf in winter"].NumBaseTypeUsedInDeck(), 4);
    EXPECT_EQ(player["wolf"].NumRegularUsedInDeckGhosted(), 1);
    EXPECT_FALSE(player.Deck().IsValidAddition(player["wolf"], {.isPremium = true, .noGhosting = true}));

    for (const char* name : {"wolf", "king"}) {
        for (bool isPremium : {false, true}) {
            // Four rounds are more than some of the kinds have. Removing what isn't there must
            // leave the counts alone, or they wouldn't come down to nothing.
            for (int i = 0; i < 4; i++)
                player.Inventory->RemoveCardFromDeck(7, player[name], isPremium);
        }
    }
    EXPECT_TRUE(player.Deck().cards.empty());
    EXPECT_TRUE(player.Deck().colorCountDictionary.empty());
    EXPECT_TRUE(player.Deck().isDirty);

    // The deck came with more copies than may be added.
    player["wolf"].MaxCopiesOrig = 4;
    EXPECT_TRUE(player.Add("wolf") && player.Add("wolf") && player.Add("wolf") &&
                player.Add("wolf", {.isPremium = true}));
    EXPECT_TRUE(player.Add("king"));
    // Counts kept up card by card must match those made when the whole deck was loaded, including
    // the ghosted copy.
    EXPECT_EQ(counts(), before);
}

TEST(InventoryDeck, FollowsTheRulesOfItsEvent) {
    TestCollection player(Cards, {{"wolf", 1}, {"red", 40}, {"king"}});
    auto events = ServicesManager::Instance()->Events;
    JsonValue allowed{JsonValue::List()};
    for (const char* name : {"wolf", "blue", "king"})
        allowed.Append(player.Id(name));
    // The minimum of 42 is just what the deck has: 1 wolf, 40 red and 1 king. It is reached only
    // because unowned cards count here, as the player has no more than 30 red ones.
    JsonValue event = JsonValue()
                          .Set("eventId", 4)
                          .Set("builtDeckId", 7)
                          .Set("maxCardTypeCopiesAllowed", 2)
                          .Set("allowUnownedCards", true)
                          .Set("minDeckSizeOverride", 42)
                          .Set("allegianceDeckMode", true)
                          .Set("allowedCardTypeHashes", allowed);
    player.Http.Answer("GET", "/Events/fetch", {.Body = JsonValue().Set("eventDescription", event).Write()});
    player.Deck().eventId = 4;
    events->Refresh();
    player.Run(0.5);
    // The deck was opened before the event was fetched, so it is opened again to be judged by the
    // rules that have arrived.
    player.Inventory->OpenDeck(7);

    Inventory::Deck& deck = player.Deck();
    EXPECT_TRUE(deck.isValid);
    EXPECT_TRUE(events->EventDescription()->HasValidDeckSelection());
    EXPECT_EQ(deck.GetValidColorSubTypes(), (std::vector{Neutral, Strength}));
    // Allowed because its base card is on the list. It is the second copy of a wolf, so the next
    // one is over the event's limit of two. The king keeps its own lower limit of one, and grey
    // isn't on the list.
    EXPECT_TRUE(player.Add("wolf in winter"));
    EXPECT_FALSE(player.Add("wolf"));
    EXPECT_FALSE(player.Add("king"));
    EXPECT_FALSE(player.Add("grey"));
    EXPECT_TRUE(player.Add("blue"));
    EXPECT_EQ(deck.GetValidColorSubTypes(), (std::vector{Neutral, Strength, Intelligence}));
}

TEST(InventoryDeck, ShowsItsNameInThePlayersLanguage) {
    const std::string longKey = "deck.name." + std::string(36, 'x');
    struct DeckNames : ClientTexts {
        bool TryGetText(const std::string& key, std::string& text) override {
            // The answer holds the length of the key, which shows what was looked up:
            // `deck.defaultName` has 16 characters, and the long key 10 + 36 = 46. Its ` (2)`
            // isn't part of the key and is put back behind the text.
            text = key.starts_with("deck.") ? "text" + std::to_string(key.size()) : "";
            return !text.empty();
        }
    };
    ClientTexts::Replaced<DeckNames> texts;
    TestCollection player(Cards);
    struct Case {
        std::string Stored;
        std::string Shown;
    };
    const Case cases[] = {
        {"", ""},
        {"Wölfe", "Wölfe"},
        {"deck.defaultName", "text16"},
        {longKey + " (2)", "text46 (2)"},
        {std::string(50, 'y'), std::string(50, 'y')},
        // Asks `GetText`, which answers the key here.
        {"EventDeck-9", "deck.defaultName"},
    };
    Inventory::Deck& deck = player.Deck();
    for (const Case& row : cases) {
        deck.SetUnlocalizedName(row.Stored);
        EXPECT_EQ(deck.DisplayName(), row.Shown);
    }
    EXPECT_EQ(deck.displayName, "deck.defaultName");
    ServicesManager::Instance()->SetCurrentLanguage(LanguageCode::de, "de_DE");
    // The last row still showed the bare key, as the shown name isn't looked up on each call.
    // Changing the language makes the deck look it up again.
    EXPECT_EQ(deck.DisplayName(), "text16");
}
