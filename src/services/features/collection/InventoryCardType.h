#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "config/cards/CardRarity.h"
#include "services/features/collection/ClientCardData.h"
#include "services/features/collection/ColorSubType.h"

// One kind of card in the player's collection, as the last answer of the inventory service told it, and how the deck
// that is being edited uses it. Known as `Inventory::CardType`.
struct InventoryCardType : Record {
    // --- The collection ---

    int32_t TypeHash = 0;
    std::string TypeName;
    // Two characters that stand for the card in deck codes; empty when it has none.
    std::string ExportCode;
    int32_t numRegular = 0;
    int32_t numPremium = 0;
    ::CardRarity CardRarity = ::CardRarity::Common;
    std::vector<ColorSubType> ColorSubTypes;
    bool CanCraft = false;
    static constexpr bool HasPremiumVersion = true;
    int32_t SellPriceGems = 0;
    int32_t PurchasePriceGems = 0;
    int32_t PremiumSellPriceGems = 0;
    int32_t PremiumPurchasePriceGems = 0;
    // None when content does not know the card; decks pass over it then.
    Ptr<::ClientCardData> ClientCardData;

    // An alternate art names its base type; 0 and none for a base type.
    int32_t AlternateOfCardTypeHash = 0;
    Ptr<InventoryCardType> AlternateOfCardType;
    // Only a base type lists them. Empty once the inventory that it came with is gone.
    std::vector<Ptr<InventoryCardType>> alternates;
    InventoryCardType& BaseType() { return AlternateOfCardType ? *AlternateOfCardType : *this; }
    const InventoryCardType& BaseType() const { return AlternateOfCardType ? *AlternateOfCardType : *this; }

    int32_t Owned(bool isPremium) const { return isPremium ? numPremium : numRegular; }

    // --- What the player has looked at ---

    bool regularSeen = false;
    bool premiumSeen = false;
    // The player has looked at them, and the backend is still to be told.
    bool hasBeenSeenRegularRequest = false;
    bool hasBeenSeenPremiumRequest = false;
    void MarkSeen(bool premium);
    // The player has some and has not looked at them yet.
    bool IsNew(bool isPremium) const { return Owned(isPremium) > 0 && !(isPremium ? premiumSeen : regularSeen); }

    // --- The deck that is being edited ---

    static constexpr int32_t NoOverride = std::numeric_limits<int32_t>::max();
    int32_t MaxCopiesOrig = 0;
    int32_t maxCopiesOverride = NoOverride;
    int32_t MaxCopies() const { return MaxCopiesOrig; }
    int32_t MaxCopiesForDeckEdit() const { return maxCopiesOverride == NoOverride ? MaxCopiesOrig : maxCopiesOverride; }

    // Copies of exactly this art.
    int32_t numRegularUsedInDeck = 0;
    int32_t numPremiumUsedInDeck = 0;
    int32_t& UsedInDeck(bool isPremium) { return isPremium ? numPremiumUsedInDeck : numRegularUsedInDeck; }
    int32_t UsedInDeck(bool isPremium) const { return isPremium ? numPremiumUsedInDeck : numRegularUsedInDeck; }
    int32_t NumRegularUsedInDeckOwned() const { return std::min(numRegular, numRegularUsedInDeck); }
    int32_t NumPremiumUsedInDeckOwned() const { return std::min(numPremium, numPremiumUsedInDeck); }
    // Copies that the player does not own.
    int32_t NumRegularUsedInDeckGhosted() const { return numRegularUsedInDeck - NumRegularUsedInDeckOwned(); }
    int32_t NumPremiumUsedInDeckGhosted() const { return numPremiumUsedInDeck - NumPremiumUsedInDeckOwned(); }
    bool HasFreeCopy(bool isPremium) const { return UsedInDeck(isPremium) < Owned(isPremium); }

    // All arts of a card share these.
    int32_t NumBaseTypeUsedInDeck() const { return BaseType()._numBaseTypeUsedInDeck; }
    void SetNumBaseTypeUsedInDeck(int32_t count) { BaseType()._numBaseTypeUsedInDeck = count; }
    // The rules allow one more copy in the deck that is being edited.
    bool IsValidInDeck() const { return BaseType()._isValidInDeck; }
    void SetIsValidInDeck(bool isValid) { BaseType()._isValidInDeck = isValid; }

private:
    int32_t _numBaseTypeUsedInDeck = 0;
    bool _isValidInDeck = false;
};
