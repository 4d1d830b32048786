/*
 * Sorts the player's cards into one list for each colour tab, then picks from these lists what the
 * filters and the edited deck let through. SortIntoTabs spreads its work over frames and must have
 * run before Apply finds anything. Apply can be repeated at each change, as it leaves the order
 * alone and only collects pointers into the sorted lists. These pointers die when a tab is sorted
 * again, so Apply has to follow each new sort.
 */
#include "collection/grid/FilteredCards.h"

#include "base/Format.h"
#include "base/Log.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "cards/text/CardTextTags.h"
#include "collection/UIDeckUtils.h"
#include "collection/grid/CollectionFilters.h"
#include "config/GameManager.h"
#include "ui/localisation/LocalizationManager.h"

namespace {

// -1 for a card without attributes.
int TabIndexOf(const InventoryCardType& cardType) {
    const std::vector<ColorSubType>& colors = cardType.ColorSubTypes;
    if (colors.empty())
        return -1;
    return CollectionColorTabs::GetTabIndexFromColorSubtype(
        colors.size() > 1 ? CollectionColorTabs::ColorMultiAttributeType_ : colors.front());
}

struct SortedCard {
    Ptr<InventoryCardType> Type;
    std::vector<Ptr<Card>> Faces;
    int32_t Cost;
    std::string Name;
};

// A double card stands where its first half would, if that is cheaper.
SortedCard ForSorting(const Ptr<InventoryCardType>& type, const Ptr<Card>& card) {
    // Cost and name both come from the key, so a card of cost 7 whose first half costs 3 is sorted
    // among the threes under that half's name. At equal cost the whole card is the key.
    auto costOf = [](const Ptr<Card>& face) { return face->GetIntegerAttribute(AttributeType::ManaCost); };
    std::vector<Ptr<Card>> faces = UIDeckUtils::HalvesOf(*card);
    Ptr<Card> key = !faces.empty() && costOf(faces.front()) < costOf(card) ? faces.front() : card;
    faces.insert(faces.begin(), card);
    return {type, std::move(faces), costOf(key), DynamicTextUtilities::GetCardName(*key)};
}

bool IsMultiColorCardAllowedInDeck(const InventoryCardType& cardType, const InventoryDeck& deck) {
    // Only attributes new to the deck count. With two in the deck, a two-attribute card that
    // shares one makes 1 + 2 = 3 and is refused, while a three-attribute card that holds both is
    // let in, as long as triColorCount is zero.
    auto added = std::ranges::count_if(cardType.ColorSubTypes, [&](ColorSubType color) {
        return color != ColorSubType::Neutral && !deck.HasColor(color);
    });
    bool opensThird = deck.triColorCount == 0 && cardType.ColorSubTypes.size() == 3;
    return added == 0 || added + UIDeckUtils::NonNeutralColorCount(deck) <= (opensThird ? 3 : 2);
}

bool IsAllowedByEvent(const InventoryCardType& cardType, const InventoryDeck& deck) {
    return !deck.eventDeckAllowedCardTypes || deck.eventDeckAllowedCardTypes->contains(cardType.BaseType().TypeHash);
}

}  // namespace

// The list is taken by value because the routine outlives the call and resumes on later frames.
Routine FilteredCards::SortIntoTabs(std::vector<Ptr<InventoryCardType>> cardTypes) {
    constexpr int CardsEachFrame = 10;
    int count = 0;
    std::array<std::vector<SortedCard>, CollectionColorTabs::TabCount> tabs;
    for (const Ptr<InventoryCardType>& type : cardTypes) {
        Ptr<Card> card = GameManager::Instance().GetCard(type->TypeHash);
        if (int tab = TabIndexOf(*type); card && tab >= 0) {
            tabs[tab].push_back(ForSorting(type, card));
            if (++count % CardsEachFrame == 0)
                co_await NextFrame();
        } else if (card) {
            Log::Warning(Format("Failed to add card \"{0}\" to a color collection because it has {1} color types",
                                type->TypeName, type->ColorSubTypes.size()));
        }
    }
    // The language is read once, so that all tabs follow the same rules. Of two cards with equal
    // cost and name, the one that the other is an alternate of counts as earlier.
    auto isBefore = [language = LocalizationManager::CurrentLanguageCode()](const SortedCard& a, const SortedCard& b) {
        if (a.Cost != b.Cost)
            return a.Cost < b.Cost;
        int order = Text::Compare(a.Name, b.Name, language);
        return order != 0 ? order < 0 : b.Type->AlternateOfCardTypeHash == a.Type->TypeHash;
    };
    for (size_t tab = 0; tab < tabs.size(); tab++) {
        StableSort(tabs[tab], isBefore);
        std::vector<Entry> entries;
        for (const SortedCard& card : tabs[tab]) {
            // A premium-only card gets one entry, any other two, the normal one right before the
            // premium.
            if (!card.Faces.front()->IsPremiumOnly)
                entries.push_back({card.Type->TypeHash, false, card.Faces});
            entries.push_back({card.Type->TypeHash, true, card.Faces});
        }
        _cardColorCollections[tab].Entries = std::move(entries);
        co_await NextFrame();
    }
}

void FilteredCards::Apply(std::span<const Ref<CollectionFilter>> filters, const Ptr<InventoryDeck>& deck) {
    const Inventory& inventory = *UIDeckUtils::ReadyInventory();
    const bool isEventDeck = UIDeckUtils::IsEventDeckRelevant(deck);
    const bool allowsUnowned = UIDeckUtils::AllowDeckUnownedCards(deck);
    for (int tabIndex = 0; tabIndex < CollectionColorTabs::TabCount; tabIndex++) {
        CardColorCollection& tab = _cardColorCollections[tabIndex];
        // Cleared before the colour check below, so that a tab the deck cannot use ends up empty
        // and does not keep old results.
        tab.Passing.clear();
        tab.NewCount = 0;
        const ColorSubType color = CollectionColorTabs::ColorOrder_[tabIndex];
        const bool isMulti = color == CollectionColorTabs::ColorMultiAttributeType_;
        // The multi-attribute tab is not skipped as a whole; its cards are checked against the
        // deck one by one.
        if (deck && !isMulti && std::ranges::count(deck->GetValidColorSubTypes(), color) == 0)
            continue;
        for (const Entry& entry : tab.Entries) {
            Ptr<InventoryCardType> type = inventory.FindCardType(entry.CardId);
            if (!type || (isEventDeck && !IsAllowedByEvent(*type, *deck)) ||
                (deck && isMulti && !IsMultiColorCardAllowedInDeck(*type, *deck)) ||
                !IsCardVisibleInFilter(filters, entry, *type, allowsUnowned))
                continue;
            tab.Passing.push_back(&entry);
            tab.NewCount += UIDeckUtils::IsCardTypeOwnedAndNew(*type, entry.IsPremium);
        }
    }
}

// A double card may pass each filter by another of its faces.
bool FilteredCards::IsCardVisibleInFilter(std::span<const Ref<CollectionFilter>> filters, const Entry& entry,
                                          const InventoryCardType& cardType, bool allowsUnowned) {
    // The first filter that refuses all faces ends the search. With cost 3 chosen, a card of cost
    // 7 still passes through a half of cost 3.
    return std::ranges::all_of(filters, [&](const Ref<CollectionFilter>& filter) {
        return std::ranges::any_of(entry.Faces, [&](const Ptr<Card>& face) {
            return filter->IsCardVisibleInFilter({*face, cardType, entry.IsPremium, allowsUnowned});
        });
    });
}
