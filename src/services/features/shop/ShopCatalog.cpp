/*
 * Describes the shop's records and counts down their offers: the seconds left were true at a
 * stored moment, so the time passed since then on the steady clock is taken off.
 */
#include "services/features/shop/ShopCatalog.h"

#include <algorithm>

DESCRIBE(CatalogItem, itemKey, itemState, platformKey, imageUrl, frontPageImageUrl, priceGold, priceDisplay,
         priceDecimalCents, priceCents, summaryTitle, summaryDescription, detailsTitle, detailsDescription,
         frontPageText, lockedText, index, tags, startTimeUnixUTC, endTimeUnixUTC, secondsRemaining);
DESCRIBE(TargetedSale, itemKey, imageUrl, title, description, imageKey, isSeen, showPopupOnSeen, discountPercentDisplay,
         goldPriced, secondsRemaining, catalogContents);
DESCRIBE(ShopCatalog, platform, currencyCode, items, activeTargetedSale);

bool CatalogItem::HasTag(std::string_view tag) const {
    return std::ranges::find(tags, tag) != tags.end();
}

int32_t CatalogItem::GetRemainingSeconds() const {
    if (secondsRemaining == 0)
        return 0;
    // With 600 seconds left on receipt, 45.5 seconds later this gives 554; after 700 seconds the
    // difference is -100 and becomes 0.
    return std::max(
        0, static_cast<int32_t>(secondsRemaining - (DateTime::SteadyUtcNow() - receivedTesselTime).TotalSeconds()));
}

void CatalogItem::Update(const CatalogItem& newer) {
    // Starts from the newer offer, so that the seconds left and the moment they count from change
    // together.
    CatalogItem updated = newer;
    // The picture belongs to the addresses, and both may be in use.
    updated.imageUrl = imageUrl;
    updated.frontPageImageUrl = frontPageImageUrl;
    updated.texture = texture;
    updated.KeepTextureResident = KeepTextureResident;
    *this = updated;
}

int32_t TargetedSale::CurrentSecondsRemaining() const {
    // Rounds towards 0: 10 seconds, looked at after 12.5, give -2.
    return static_cast<int32_t>(secondsRemaining - (DateTime::SteadyUtcNow() - timeCreated).TotalSeconds());
}

void TargetedSale::SetTimeCreated() {
    timeCreated = DateTime::SteadyUtcNow();
}
