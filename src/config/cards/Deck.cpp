/*
 * Edits and inspects a deck as lines of card id and count. Adding a copy reads the count and
 * writes it back through the setter, which appends a line for a new id. Colours are not stored in
 * the deck but looked up from its cards through `GameManager`.
 */
#include "config/cards/Deck.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/GameManager.h"

DESCRIBE(DeckCardInfo, Id, Count);
DESCRIBE(Deck, Name, Type, AvatarCardId, Cards);
DESCRIBE(DeckCollection, Decks, DefaultDeck);

int32_t Deck::Size() const {
    int32_t size = 0;
    for (const DeckCardInfo& line : Cards)
        size += line.Count;
    return size;
}

DeckCardInfo* Deck::Find(int32_t id) {
    return Lists::Find(Cards, id, &DeckCardInfo::Id);
}

void Deck::AddCard(int32_t id) {
    // An id without a line counts as 0, so its first copy appends a line with 1.
    SetCardCount(id, GetCardCount(id) + 1);
}

void Deck::RemoveCard(int32_t id) {
    DeckCardInfo* line = Find(id);
    // `line` points into `Cards`, so its distance from `data()` is its index. After the erase it
    // must not be used.
    if (line && --line->Count <= 0)
        Cards.erase(Cards.begin() + (line - Cards.data()));
}

void Deck::SetCardCount(int32_t id, int32_t count) {
    if (DeckCardInfo* line = Find(id))
        line->Count = count;
    else
        Cards.push_back({id, count});
}

int32_t Deck::GetCardCount(int32_t id) const {
    const DeckCardInfo* line = Lists::Find(Cards, id, &DeckCardInfo::Id);
    return line ? line->Count : 0;
}

std::vector<int32_t> Deck::GetIDsAsList() const {
    std::vector<int32_t> ids;
    for (const DeckCardInfo& line : Cards) {
        // The count becomes an unsigned size in `insert`, so a negative one must not get there.
        if (line.Count > 0)
            ids.insert(ids.end(), line.Count, line.Id);
    }
    return ids;
}

std::set<CardSubtype> Deck::GetDeckCardColors(bool includeNeutral) const {
    std::set<CardSubtype> colors;
    for (const DeckCardInfo& line : Cards) {
        Ptr<Card> card = GameManager::Instance().GetCard(line.Id);
        // An id without a card adds no colour.
        if (!card)
            continue;
        std::ranges::copy_if(card->Subtypes, std::inserter(colors, colors.end()), [&](CardSubtype subtype) {
            return SubtypeUtils::IsColorSubtype(subtype) && (includeNeutral || subtype != CardSubtype::Neutral);
        });
    }
    return colors;
}

// A deck without any colours passes too.
bool Deck::AreDeckColorsValid() const {
    return GetDeckCardColors().size() < 3;
}

bool DeckCollection::HasDeckWithName(std::string_view name) const {
    return std::ranges::any_of(Decks, [&](const Ptr<Deck>& deck) { return deck->Name == name; });
}
