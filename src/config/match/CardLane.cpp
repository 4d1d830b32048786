/*
 * Keeps the cards of a lane either as a list without gaps, with or without a limit, or in fixed
 * slots where an invalid id marks a hole. To place a card, `FindEmptySlot` proposes an index and
 * `InsertCard` checks it again before using it. Failed changes return false and leave the cards as
 * they were. A slotted lane gets its slots from `InitializeFromDefinition`, which also clears out
 * old cards.
 */
#include "config/match/CardLane.h"

#include <algorithm>

#include "base/Lists.h"
#include "config/match/ListShuffle.h"

DESCRIBE(ICardLane, LaneType, ExtraLaneType);
DESCRIBE(ListCardLane, CardList);
DESCRIBE(InfiniteCardLane) {}
DESCRIBE(SizedCardLane, Capacity);
DESCRIBE(SlottedCardLane, Length, CardSlots);

static CardInstanceId CardAt(const std::vector<CardInstanceId>& cards, int32_t index) {
    return index >= 0 && index < std::ssize(cards) ? cards[index] : CardInstanceId::GetInvalid();
}

// Out of those from 0 to `last`.
static int32_t ChooseIndex(CardInsertionType insertionType, int32_t last, RandomIntegerGenerator& generator) {
    switch (insertionType) {
        case CardInsertionType::Bottom:
            return last;
        case CardInsertionType::Top:
            return 0;
        case CardInsertionType::Random:
            return generator.GenerateInRange(0, last);
        case CardInsertionType::RandomTop5:
            // With `last` at 7 the range is 0 to 4; with `last` at 2 it shrinks to 0 to 2.
            return generator.GenerateInRange(0, std::min(last, 4));
    }
    // Reached only by a value outside the enum; the callers pass -1 on as "no place".
    return -1;
}

CardInstanceId ListCardLane::GetCard(int32_t cardIndex) const {
    return CardAt(CardList, cardIndex);
}

int32_t ListCardLane::FindCardIndex(CardInstanceId id) const {
    return Lists::IndexOf(CardList, id);
}

bool ListCardLane::IsSlotFree(int32_t index) const {
    // The index just past the end is free too, since inserting there appends: three cards leave 0
    // to 3 open.
    return index >= 0 && index <= FindCardCount() && !IsLaneFull();
}

int32_t ListCardLane::FindEmptySlot(CardInsertionType insertionType, RandomIntegerGenerator& generator) const {
    // Passes the count, not the last card's index, so that `Bottom` lands behind the last card.
    return IsLaneFull() ? -1 : ChooseIndex(insertionType, FindCardCount(), generator);
}

void ListCardLane::Shuffle(RandomIntegerGenerator& generator) {
    ListShuffle::Shuffle(CardList, generator);
}

bool ListCardLane::InsertCard(CardInstanceId id, int32_t index) {
    // Does not look whether the card is already in the lane; a move within it goes through
    // `RepositionCard`.
    if (!IsSlotFree(index))
        return false;
    CardList.insert(CardList.begin() + index, id);
    return true;
}

bool ListCardLane::RemoveCard(CardInstanceId id) {
    int32_t index = FindCardIndex(id);
    if (index < 0)
        return false;
    CardList.erase(CardList.begin() + index);
    return true;
}

bool ListCardLane::RepositionCard(CardInstanceId id, int32_t index) {
    int32_t current = FindCardIndex(id);
    // Does not ask `IsSlotFree`, because a move keeps the count and must also work in a full lane.
    if (current < 0 || index < 0 || index > FindCardCount())
        return false;
    // The index counts the places before the card is taken out.
    if (current < index)
        index--;
    // In A, B, C, moving A to 2 becomes index 1 and gives B, A, C. Moving A to 1 becomes 0, where
    // it already is, so nothing changes.
    if (current == index)
        return false;
    CardList.erase(CardList.begin() + current);
    CardList.insert(CardList.begin() + index, id);
    return true;
}

void InfiniteCardLane::InitializeFromDefinition(const ICardLane* definition) {
    // The cast gives null for another kind of lane or a null definition; this lane then keeps its
    // own settings and only loses its cards.
    if (auto* other = dynamic_cast<const InfiniteCardLane*>(definition))
        *this = *other;
    // Has to follow the copy, which brings the definition's cards along.
    CardList.clear();
}

void SizedCardLane::InitializeFromDefinition(const ICardLane* definition) {
    if (auto* other = dynamic_cast<const SizedCardLane*>(definition))
        *this = *other;
    CardList.clear();
}

void SlottedCardLane::InitializeFromDefinition(const ICardLane* definition) {
    if (auto* other = dynamic_cast<const SlottedCardLane*>(definition))
        *this = *other;
    // Comes after the copy so that it uses the new `Length`. A negative length would turn into a
    // huge unsigned size, hence the lower bound of 0.
    CardSlots.assign(std::max(Length, 0), CardInstanceId::GetInvalid());
}

CardInstanceId SlottedCardLane::GetCard(int32_t cardIndex) const {
    return CardAt(CardSlots, cardIndex);
}

// Positions in the result are not slot indices: with slots A, hole, C, the card C is at 1 here but
// in slot 2.
std::vector<CardInstanceId> SlottedCardLane::GetCards() const {
    std::vector<CardInstanceId> cards;
    std::ranges::copy_if(CardSlots, std::back_inserter(cards), &CardInstanceId::IsValid);
    return cards;
}

int32_t SlottedCardLane::FindCardCount() const {
    return static_cast<int32_t>(std::ranges::count_if(CardSlots, &CardInstanceId::IsValid));
}

int32_t SlottedCardLane::FindCardIndex(CardInstanceId id) const {
    return Lists::IndexOf(CardSlots, id);
}

bool SlottedCardLane::IsSlotFree(int32_t index) const {
    return index >= 0 && index < GetCurrentLength() && !CardSlots[index].IsValid();
}

int32_t SlottedCardLane::FindEmptySlot(CardInsertionType insertionType, RandomIntegerGenerator& generator) const {
    std::vector<int32_t> empty;
    for (int32_t i = 0; i < GetCurrentLength(); i++) {
        if (IsSlotFree(i))
            empty.push_back(i);
    }
    if (empty.empty())
        return -1;
    // Without chance it is always the first.
    const int32_t last = insertionType == CardInsertionType::Bottom ? 0 : static_cast<int32_t>(empty.size()) - 1;
    const int32_t choice = ChooseIndex(insertionType, last, generator);
    // The choice counts empty slots, not all slots: if 1, 3 and 4 are empty, choice 2 means slot
    // 4.
    return choice < 0 ? -1 : empty[choice];
}

bool SlottedCardLane::InsertCard(CardInstanceId id, int32_t index) {
    if (!IsSlotFree(index))
        return false;
    CardSlots[index] = id;
    return true;
}

bool SlottedCardLane::RemoveCard(CardInstanceId id) {
    int32_t index = FindCardIndex(id);
    if (index < 0)
        return false;
    CardSlots[index] = CardInstanceId::GetInvalid();
    return true;
}

bool SlottedCardLane::RepositionCard(CardInstanceId id, int32_t index) {
    // The target is checked first, so a taken slot fails before the card is removed. A card's own
    // slot is taken as well, so moving it there returns false.
    if (!IsSlotFree(index) || !RemoveCard(id))
        return false;
    CardSlots[index] = id;
    return true;
}
