#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/DateTime.h"
#include "config/modes/Goods.h"
#include "engine/draw/Texture.h"
#include "services/features/shop/ContentEntry.h"

// What the shop sells, as the backend tells it.

// One offer. Later answers change it in place, so that its picture stays.
struct CatalogItem : Record {
    DESCRIBED(CatalogItem, Record)

    std::string itemKey;
    IChannelCatalogItemState itemState = IChannelCatalogItemState::Hidden;
    // What the platform's own store calls it.
    std::string platformKey;
    std::string imageUrl;
    // None: the picture lies where those of the shop do. Empty: the shop shows none.
    std::optional<std::string> frontPageImageUrl;
    // Below 1: not for gold.
    int32_t priceGold = 0;
    std::string priceDisplay;
    float priceDecimalCents = 0;
    int32_t priceCents = 0;
    std::string summaryTitle;
    std::string summaryDescription;
    std::string detailsTitle;
    std::string detailsDescription;
    std::string frontPageText;
    std::string lockedText;
    int32_t index = 0;
    std::vector<std::string> tags;
    // In Unix seconds. An end of 0: none.
    int64_t startTimeUnixUTC = 0;
    int64_t endTimeUnixUTC = 0;
    // Left when the answer was made; 0: no limit.
    int32_t secondsRemaining = 0;

    bool HasTag(std::string_view tag) const;
    // A personal offer; the lists of the shop leave it out.
    bool IsTargetedSale() const { return HasTag("TargetedSale"); }

    bool HasExpirationTime() const { return endTimeUnixUTC > 0; }
    // Never below 0, and 0 without a limit.
    int32_t GetRemainingSeconds() const;
    // Takes over what may have changed at the backend.
    void Update(const CatalogItem& newer);

    DateTime receivedTesselTime;
    // None while nobody needs it; see ShopImageCache.
    Asset<Texture> texture;
    bool KeepTextureResident = false;
};

// An offer for this player alone, for a short time.
struct TargetedSale : Record {
    DESCRIBED(TargetedSale, Record)

    std::string itemKey;
    std::string imageUrl;
    std::string title;
    std::string description;
    std::string imageKey;
    bool isSeen = false;
    // Its window opens by itself until the player has seen it.
    bool showPopupOnSeen = false;
    int32_t discountPercentDisplay = 0;
    int32_t goldPriced = 0;
    int32_t secondsRemaining = 0;
    std::vector<ContentEntry> catalogContents;

    // Below 0 after the end.
    int32_t CurrentSecondsRemaining() const;
    void SetTimeCreated();

    DateTime timeCreated;
};

struct ShopCatalog : Record {
    DESCRIBED(ShopCatalog, Record)

    // The store for what is not paid with gold.
    std::string platform;
    std::string currencyCode;
    std::vector<Ptr<CatalogItem>> items;
    // None while the player has no personal offer.
    Ptr<TargetedSale> activeTargetedSale;
};
