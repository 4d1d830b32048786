#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/Fields.h"
#include "services/core/LanguageCode.h"
#include "services/features/collection/InventoryCardType.h"

// One more copy for a deck.
struct DeckAddition {
    bool isPremium = false;
    // Only while the player owns one more copy of that kind.
    bool noGhosting = false;
    bool ignoreTriColorRules = false;
};

// One of the player's decks, and the rules that it has to follow. Known as `Inventory::Deck`.
//
// Each deck has counts of its own, once it was set up for editing. The marks on the card types describe the deck that
// was set up last.
struct InventoryDeck : Record {
    DESCRIBED(InventoryDeck, Record)

    using CardType = InventoryCardType;
    using CardTypes = std::vector<Ptr<CardType>>;

    // One line; alternate arts have lines of their own.
    struct DeckCard {
        DESCRIBED(DeckCard)

        int32_t typeHash = 0;
        int32_t numRegular = 0;
        int32_t numPremium = 0;

        friend bool operator==(const DeckCard&, const DeckCard&) = default;
    };

    // --- What the backend keeps ---

    int64_t id = 0;
    // What the player typed, or a key of the texts.
    std::string displayName;
    bool hasBeenSeen = false;
    bool isValid = false;
    bool isLocked = false;
    bool renameFromUser = false;
    int32_t artTypeHash = 0;
    // Names the preset that the deck comes from; 0 when there is none.
    int32_t deckTypeHash = 0;
    std::vector<DeckCard> cards;
    bool HoldsCard(int32_t typeHash) const;
    // 0 unless it belongs to an event.
    int64_t eventId = 0;
    bool NeedsOwnedCards() const { return eventId == 0; }

    // --- Its name ---

    // In the player's language.
    const std::string& DisplayName();
    void SetDisplayName(const std::string& name);
    void SetUnlocalizedName(const std::string& key);
    // What was last shown, and in which language; none when it has to be looked up.
    std::optional<std::string> localizedDisplayName;
    LanguageCode localizedDisplayNameLang = LanguageCode::en;

    // --- Rules of an event; any other deck has none ---

    // The cards that an event allows; none when it allows all.
    std::optional<std::unordered_set<int32_t>> eventDeckAllowedCardTypes;
    int32_t maxCardTypeCopiesAllowed = CardType::NoOverride;
    // Copies that the player does not own count towards the size.
    bool allowUnownedCards = false;
    // The least sizes that an event asks for; below 1, the usual ones count.
    int32_t minDeckSizeOverride = 0;
    int32_t minDeckSizeTriOverride = 0;

    // --- Editing ---

    static constexpr int32_t MaxDeckSize_ = 100;

    // What players change in a deck.
    struct Content {
        DESCRIBED(Content)

        std::string displayName;
        bool renameFromUser = false;
        int32_t artTypeHash = 0;
        std::vector<DeckCard> cards;

        friend bool operator==(const Content&, const Content&) = default;
    };
    Content GetContent() const;
    void SetContent(const Content& content);

    // Changed since the last save.
    bool isDirty = false;
    // What the backend may have in place of the present content: what last came from there, and whatever was sent since
    // without an answer, in this order.
    std::vector<Content> contentAtBackend;

    void SetupForEdit(const CardTypes& cardTypes);
    // Does nothing when the rules forbid the copy.
    void AddCardType(CardType& cardType, DeckAddition copy);
    void RemoveCardType(CardType& cardType, bool isPremium);
    bool IsValidAddition(const CardType& cardType, DeckAddition copy = {}) const;
    // Marks each card type of which one more copy may be added.
    void UpdateValidAdditions(const CardTypes& cardTypes) const;
    void UpdateValidity();

    // --- Counts ---

    // By mana cost; the last one also counts all above.
    std::array<int32_t, 30> magicaHistogram{};
    // By kind. Both leave out copies that do not count towards the size.
    std::array<int32_t, ClientCardData::TrackedSubTypeCount> trackedSubTypeHistogram{};
    // Copies by attribute, only for those that the deck has.
    std::map<ColorSubType, int32_t> colorCountDictionary;
    // Copies of cards with three attributes.
    int32_t triColorCount = 0;
    int32_t neutralColorCount = 0;

    // Adds copies to the counts alone: the marks on the card types stay with the deck that is being edited.
    void Tally(const CardType& cardType, int32_t count, int32_t owned);

    int32_t TotalCardsOwned() const { return _totalCardsOwned; }
    int32_t TotalCardsWithGhosted() const { return _totalCardsWithGhosted; }
    int32_t MinimumRequiredCards() const { return _minimumRequiredCards; }

    // The number of attributes in the deck; Neutral is one of them.
    int32_t GetColorCount() const { return static_cast<int32_t>(colorCountDictionary.size()); }
    int32_t GetColorCount(ColorSubType color) const;
    bool HasColor(ColorSubType color) const { return colorCountDictionary.contains(color); }
    // The attributes that the next card may have, Neutral first.
    std::vector<ColorSubType> GetValidColorSubTypes() const;

private:
    void ClearCounts();
    // Both numbers are below 0 for copies that leave.
    void CountCopies(CardType& cardType, int32_t count, int32_t owned);
    void CountColors(const CardType& cardType, int32_t count);
    bool IsOfAllegianceEvent() const;
    int32_t DistinctColors() const { return GetColorCount() - (neutralColorCount > 0 ? 1 : 0); }

    int32_t _totalCardsOwned = 0;
    int32_t _totalCardsWithGhosted = 0;
    int32_t _minimumRequiredCards = 0;
};
