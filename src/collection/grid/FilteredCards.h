#pragma once

#include <array>
#include <span>
#include <vector>

#include "collection/grid/CollectionColorTabs.h"

class CollectionFilter;
struct Card;
struct InventoryCardType;
struct InventoryDeck;

// The player's cards, sorted into the tabs of `CollectionColorTabs`, and what filters and a deck let through of them.
class FilteredCards {
public:
    struct Entry {
        int32_t CardId;
        bool IsPremium;
        // The card, then its halves.
        std::vector<Ptr<Card>> Faces;
    };
    struct CardColorCollection {
        std::vector<Entry> Entries;
        // What filters and deck let through; kept, so that turning a page asks none of them again.
        std::vector<const Entry*> Passing;
        // Among those that pass: what the player owns and has not looked at.
        int NewCount = 0;
    };
    using Tabs = std::array<CardColorCollection, CollectionColorTabs::TabCount>;

    // Cards of one cost are sorted by their names in the present language. Takes many short frames in place of a long
    // one.
    Routine SortIntoTabs(std::vector<Ptr<InventoryCardType>> cardTypes);
    // The filters are asked in this order, so the quickest comes first. The deck may be none.
    void Apply(std::span<const Ref<CollectionFilter>> filters, const Ptr<InventoryDeck>& deck);

    const Tabs& All() const { return _cardColorCollections; }

private:
    static bool IsCardVisibleInFilter(std::span<const Ref<CollectionFilter>> filters, const Entry& entry,
                                      const InventoryCardType& cardType, bool allowsUnowned);

    Tabs _cardColorCollections;
};
