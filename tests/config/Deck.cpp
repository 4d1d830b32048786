/*
 * Checks that a deck keeps one line with a count for each card id, and that its JSON form stays
 * the same and can be read back.
 */
#include "config/cards/Deck.h"

#include <gtest/gtest.h>

#include "base/Json.h"

TEST(Deck, CountsCopiesInOneLine) {
    Deck deck;
    EXPECT_EQ(deck.Name, "Unnamed deck");
    // The repeated 5 raises the count of its line, so the list of ids comes out grouped by line
    // and not in the order of adding.
    for (int id : {5, 6, 5, 5})
        deck.AddCard(id);
    EXPECT_EQ(deck.Cards, (std::vector<DeckCardInfo>{{5, 3}, {6, 1}}));
    EXPECT_EQ(deck.Size(), 4);
    EXPECT_EQ(deck.GetIDsAsList(), (std::vector{5, 5, 5, 6}));

    deck.RemoveCard(6);
    // The deck has no 9, and removing it changes nothing.
    deck.RemoveCard(9);
    EXPECT_EQ(deck.GetCardCount(6), 0);
    // Setting a count of 0 keeps the line, whereas removing the last copy of 6 dropped its line.
    deck.SetCardCount(8, 0);
    EXPECT_EQ(deck.Cards, (std::vector<DeckCardInfo>{{5, 3}, {8, 0}}));
    EXPECT_EQ(deck.GetIDsAsList(), (std::vector{5, 5, 5}));
}

TEST(Deck, KeepsItsStoredForm) {
    Deck deck;
    deck.Name = "Mine";
    deck.Type = DeckType::PlayerAny;
    deck.SetCardCount(-4, 2);
    std::string text = Json::Write(deck, {.SerializeEnumsAsInteger = true});
    EXPECT_EQ(text, R"({"Name":"Mine","Type":2,"AvatarCardId":0,"Cards":[{"Id":-4,"Count":2}]})");
    EXPECT_EQ(Json::Read<Deck>(text).Cards, deck.Cards);
}
