#pragma once

#include <set>

#include "base/Fields.h"
#include "config/cards/CardSubtype.h"

ENUM(DeckType, int32_t, None, Standard, PlayerAny);
ENUM(DeckDifficulty, int32_t, Normal, Hard, Hardest);

// One line of a deck.
struct DeckCardInfo {
    DESCRIBED(DeckCardInfo)

    int32_t Id = 0;
    int32_t Count = 0;

    friend bool operator==(const DeckCardInfo&, const DeckCardInfo&) = default;
};

// A deck as the client takes it into a match. As JSON, its type is a number.
struct Deck : Record {
    DESCRIBED(Deck, Record)

    std::string Name = "Unnamed deck";
    DeckType Type = DeckType::None;
    int32_t AvatarCardId = 0;
    std::vector<DeckCardInfo> Cards;

    int32_t Size() const;
    void AddCard(int32_t id);
    void RemoveCard(int32_t id);
    // A line keeps its place with a count of 0.
    void SetCardCount(int32_t id, int32_t count);
    int32_t GetCardCount(int32_t id) const;
    // Each card as often as the deck holds it.
    std::vector<int32_t> GetIDsAsList() const;
    std::set<CardSubtype> GetDeckCardColors(bool includeNeutral = false) const;
    // At most two, neutral cards aside.
    bool AreDeckColorsValid() const;

private:
    DeckCardInfo* Find(int32_t id);
};

// In reserve.
struct DeckCollection {
    DESCRIBED(DeckCollection)

    std::vector<Ptr<Deck>> Decks;
    int32_t DefaultDeck = 0;

    bool HasDeckWithName(std::string_view name) const;
};
