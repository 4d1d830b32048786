#include "services/features/shop/ShopCatalog.h"

#include <algorithm>

#include "engine/GameTime.h"

DESCRIBE(CatalogItem) {
    FIELD(itemKey);
    FIELD(itemState);
    FIELD(platformKey);
    FIELD(imageUrl);
    FIELD(frontPageImageUrl);
    FIELD(priceGold);
    FIELD(priceDisplay);
    FIELD(priceDecimalCents);
    FIELD(priceCents);
    FIELD(summaryTitle);
    FIELD(summaryDescription);
    FIELD(detailsTitle);
    FIELD(detailsDescription);
    FIELD(frontPageText);
    FIELD(lockedText);
    FIELD(index);
    FIELD(tags);
    FIELD(startTimeUnixUTC);
    FIELD(endTimeUnixUTC);
    FIELD(secondsRemaining);
}

DESCRIBE(TargetedSale) {
    FIELD(itemKey);
    FIELD(imageUrl);
    FIELD(title);
    FIELD(description);
    FIELD(imageKey);
    FIELD(isSeen);
    FIELD(showPopupOnSeen);
    FIELD(discountPercentDisplay);
    FIELD(goldPriced);
    FIELD(secondsRemaining);
    FIELD(catalogContents);
}

DESCRIBE(ShopCatalog) {
    FIELD(platform);
    FIELD(currencyCode);
    FIELD(items);
    FIELD(activeTargetedSale);
}

bool CatalogItem::HasTag(std::string_view tag) const {
    return std::ranges::find(tags, tag) != tags.end();
}

int32_t CatalogItem::GetRemainingSeconds() const {
    if (secondsRemaining == 0)
        return 0;
    return std::max(0, static_cast<int32_t>(secondsRemaining - (GameTime::RealSinceStart() - receivedTesselTime)));
}

void CatalogItem::Update(const CatalogItem& newer) {
    CatalogItem updated = newer;
    // The picture belongs to the addresses, and both may be in use.
    updated.imageUrl = imageUrl;
    updated.frontPageImageUrl = frontPageImageUrl;
    updated.texture = texture;
    updated.KeepTextureResident = KeepTextureResident;
    *this = updated;
}

float TargetedSale::CurrentSecondsRemaining() const {
    return static_cast<float>(secondsRemaining - (GameTime::RealSinceStart() - timeCreated));
}

void TargetedSale::SetTimeCreated() {
    timeCreated = GameTime::RealSinceStart();
}
