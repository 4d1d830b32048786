#pragma once

#include "config/cards/Card.h"
#include "services/features/collection/Inventory.h"

class DeckCard;
struct Deck;

// How a card is to be shown.
struct DeckCardDisplayContext {
    bool isAvatar = false;
    bool isInDeck = false;
    bool isPremium = false;
    bool showCost = false;
    bool showDeckCount = false;
    bool showDeckRelatedData = false;
    int32_t deckCardCount = 0;
    // With a deck, the copies that may still be added.
    int32_t ownedCount = 0;
    int32_t maxDeckCopies = 0;
};

namespace DeckCardContextHandler {

inline constexpr int32_t UnusedCardOwnedCount_ = -1;

// The card by itself, or as part of a deck of the configuration.
DeckCardDisplayContext GetContext(const Ptr<Card>& card, const Deck* activeDeck, bool isPremium);
void SetContext(DeckCard& widget, const Ptr<Card>& card, bool isPremium = false, bool autoStopLoadingSpinner = true,
                const Deck* activeDeck = nullptr);

// The card with the player's copies. The deck may be none.
DeckCardDisplayContext GetContext(const Ptr<Card>& card, const Ptr<InventoryDeck>& activeDeck,
                                  const Inventory& inventory, bool isPremium);
void SetContext(DeckCard& widget, const Ptr<Card>& card, const Ptr<InventoryDeck>& activeDeck,
                const Inventory& inventory, bool isPremium);

}  // namespace DeckCardContextHandler
