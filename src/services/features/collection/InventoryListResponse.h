#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "services/core/HTTPUtils.h"
#include "services/features/collection/InventoryDeck.h"

class IClientCardDataLookup;

// What the inventory service sends.
struct InventoryListResponse : HTTPUtils::BaseResult {
    DESCRIBED(InventoryListResponse, HTTPUtils::BaseResult)

    struct CardTypeLoadable {
        DESCRIBED(CardTypeLoadable)

        int32_t typeHash = 0;
        std::string typeName;
        std::string exportCode;
        int32_t numRegular = 0;
        int32_t numPremium = 0;
        bool regularSeen = false;
        bool premiumSeen = false;
        bool canCraft = false;
        int32_t maxCopies = 0;
        std::string rarity;
        int32_t purchasePriceGems = 0;
        int32_t sellPriceGems = 0;
        int32_t premiumPurchasePriceGems = 0;
        int32_t premiumSellPriceGems = 0;
        int32_t alternateOfCardTypeHash = 0;
        std::vector<std::string> colorSubTypes;
    };
    struct InventoryDescLoadable {
        DESCRIBED(InventoryDescLoadable)

        int32_t deckLimit = 0;
        std::vector<Ptr<InventoryDeck>> decks;
        std::vector<CardTypeLoadable> cardTypes;

        // As the collection holds them. Throws for an unknown rarity or attribute, and for an alternate art that comes
        // before its base type.
        std::vector<Ptr<InventoryCardType>> ReadCardTypes(IClientCardDataLookup& lookup) const;
    };
    InventoryDescLoadable inventory;
};
