/*
 * Turns a card, together with a configured deck or the player's inventory, into the flags and
 * counts that a DeckCard displays. Each GetContext builds its context afresh, and the matching
 * SetContext hands it to the widget's SetData. Both paths share SetDeckMembership; only the one
 * with an inventory works out how many copies are left.
 */
#include "collection/cards/DeckCardContextHandler.h"

#include "collection/UIDeckUtils.h"
#include "collection/cards/DeckCard.h"
#include "config/cards/Deck.h"

namespace DeckCardContextHandler {

static void SetDeckMembership(DeckCardDisplayContext& context, const Card& card, bool isListed) {
    context.showDeckRelatedData = true;
    context.isAvatar = card.HasSubtype(CardSubtype::Avatar);
    context.isInDeck = isListed;
    context.showCost = !context.isAvatar;
    context.showDeckCount = isListed && !context.isAvatar;
}

static int32_t CopiesLeft(const Card& card, const InventoryCardType& type, bool isPremium, bool allowsUnowned) {
    // Events lend regular copies, and premium ones only of cards that have no regular form.
    bool isLent = allowsUnowned && (!isPremium || (card.IsPremiumOnly && type.AlternateOfCardTypeHash == 0));
    // A lent card counts up to the deck limit instead of the copies owned. With a limit of 3, 1
    // owned and 2 in the deck, it leaves 3 - 2 = 1; any other card gets 1 - 2, which is raised to
    // 0.
    return std::max(0, (isLent ? type.MaxCopiesForDeckEdit() : type.Owned(isPremium)) - type.UsedInDeck(isPremium));
}

DeckCardDisplayContext GetContext(const Ptr<Card>& card, const Deck* activeDeck, bool isPremium) {
    if (!card)
        return {};
    // No inventory is consulted here, so the count is the -1 that hides the badge in
    // DeckCard::SetOwnedCount.
    DeckCardDisplayContext context{.isPremium = isPremium, .showCost = true, .ownedCount = UnusedCardOwnedCount_};
    if (activeDeck) {
        int32_t id = card->ResourceId.Id;
        SetDeckMembership(context, *card, std::ranges::count(activeDeck->Cards, id, &DeckCardInfo::Id) > 0);
        // An avatar passes as part of the deck even if the deck's card list lacks it.
        context.isInDeck |= context.isAvatar;
        context.deckCardCount = activeDeck->GetCardCount(id);
    }
    return context;
}

void SetContext(DeckCard& widget, const Ptr<Card>& card, bool isPremium, bool autoStopLoadingSpinner,
                const Deck* activeDeck) {
    widget.SetData(card, GetContext(card, activeDeck, isPremium), autoStopLoadingSpinner);
}

DeckCardDisplayContext GetContext(const Ptr<Card>& card, const Ptr<InventoryDeck>& activeDeck,
                                  const Inventory& inventory, bool isPremium) {
    if (!card)
        return {};
    DeckCardDisplayContext context{.isPremium = isPremium, .showCost = true};
    Ptr<InventoryCardType> type = inventory.FindCardType(card->ResourceId.Id);
    if (!activeDeck) {
        context.ownedCount = type ? type->Owned(isPremium) : 0;
        return context;
    }
    // An inventory entry is enough to count as listed here, even with no copy in the deck. Without
    // one the counts stay 0.
    SetDeckMembership(context, *card, type != nullptr);
    if (type) {
        context.deckCardCount = type->NumBaseTypeUsedInDeck();
        context.maxDeckCopies = type->MaxCopiesForDeckEdit();
        context.ownedCount = CopiesLeft(*card, *type, isPremium, UIDeckUtils::AllowDeckUnownedCards(activeDeck));
    }
    return context;
}

void SetContext(DeckCard& widget, const Ptr<Card>& card, const Ptr<InventoryDeck>& activeDeck,
                const Inventory& inventory, bool isPremium) {
    widget.SetData(card, GetContext(card, activeDeck, inventory, isPremium));
}

}  // namespace DeckCardContextHandler
