/*
 * Turns the card entries of an inventory answer into InventoryCardType objects that are linked
 * with each other. ReadCardTypes goes through the entries in the order received, and ReadCardType
 * copies each one, turns its names into enum values and attaches the card data of the client.
 * Alternates are tied to their base type in two steps: the pointer to the base while reading, the
 * way back at the end. A single bad entry throws, so the caller gets either the full list or none.
 */
#include "services/features/collection/InventoryListResponse.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "base/Format.h"
#include "base/Log.h"
#include "services/features/collection/ClientCardDataLookupProvider.h"

DESCRIBE(InventoryListResponse::CardTypeLoadable, typeHash, typeName, exportCode, numRegular, numPremium, regularSeen,
         premiumSeen, canCraft, maxCopies, rarity, purchasePriceGems, sellPriceGems, premiumPurchasePriceGems,
         premiumSellPriceGems, alternateOfCardTypeHash, colorSubTypes);
DESCRIBE(InventoryListResponse::InventoryDescLoadable, deckLimit, decks, cardTypes);
DESCRIBE(InventoryListResponse, inventory);

// The error text takes the name of the enum from a default value of E, which is why E has to be a
// described enum.
template <DescribedEnum E>
static E ParseName(const std::string& name) {
    if (auto value = ParseEnum<E>(name))
        return *value;
    throw std::runtime_error("Unknown " + std::string(DescribeEnum(E()).Name()) + ": " + name);
}

static Ptr<InventoryCardType> ReadCardType(const InventoryListResponse::CardTypeLoadable& entry,
                                           IClientCardDataLookup& lookup) {
    auto cardType = Make<InventoryCardType>();
    cardType->TypeHash = entry.typeHash;
    cardType->TypeName = entry.typeName;
    cardType->ExportCode = entry.exportCode;
    cardType->numRegular = entry.numRegular;
    cardType->numPremium = entry.numPremium;
    cardType->regularSeen = entry.regularSeen;
    cardType->premiumSeen = entry.premiumSeen;
    cardType->CanCraft = entry.canCraft;
    cardType->MaxCopiesOrig = entry.maxCopies;
    cardType->CardRarity = ParseName<CardRarity>(entry.rarity);
    cardType->PurchasePriceGems = entry.purchasePriceGems;
    cardType->SellPriceGems = entry.sellPriceGems;
    cardType->PremiumPurchasePriceGems = entry.premiumPurchasePriceGems;
    cardType->PremiumSellPriceGems = entry.premiumSellPriceGems;
    cardType->AlternateOfCardTypeHash = entry.alternateOfCardTypeHash;
    // Keeps the order of the entry. One unknown name throws out of the transform and with that
    // ends the reading of the whole inventory.
    std::ranges::transform(entry.colorSubTypes, std::back_inserter(cardType->ColorSubTypes), &ParseName<ColorSubType>);
    cardType->ClientCardData = lookup.GetCard(entry.typeHash);
    return cardType;
}

std::vector<Ptr<InventoryCardType>> InventoryListResponse::InventoryDescLoadable::ReadCardTypes(
    IClientCardDataLookup& lookup) const {
    std::vector<Ptr<InventoryCardType>> read;
    std::unordered_map<int32_t, Ptr<InventoryCardType>> known;
    for (const CardTypeLoadable& entry : cardTypes) {
        Ptr<InventoryCardType> cardType = ReadCardType(entry, lookup);
        if (entry.alternateOfCardTypeHash != 0) {
            // For an unknown hash the brackets add an empty pointer, which the test below takes as
            // not found. With entries 10 and then 11 as an alternate of 10, 11 finds its base;
            // with 11 first, known[10] is empty and the reading ends.
            cardType->AlternateOfCardType = known[entry.alternateOfCardTypeHash];
            if (!cardType->AlternateOfCardType) {
                Log::Error(
                    Format("Received card type {0} that is an alternate but the base card type hash {1} was not "
                           "found during inventory fetch.",
                           entry.typeName, entry.alternateOfCardTypeHash));
                throw std::runtime_error("Alternate card base type not found. Should be there!");
            }
        }
        // Entered only after the search above, so an entry that names itself as its base is not
        // found. If a hash comes twice, both objects stay in the list, and alternates that follow
        // are tied to the later one.
        known[entry.typeHash] = cardType;
        read.push_back(cardType);
    }
    // Linked last, when nothing can fail any more: a card and its alternates hold each other, and an incomplete list of
    // them would never be freed.
    for (const Ptr<InventoryCardType>& cardType : read) {
        if (cardType->AlternateOfCardType)
            cardType->AlternateOfCardType->alternates.push_back(cardType);
    }
    return read;
}
