#pragma once

#include "engine/Component.h"
#include "services/features/shop/ShopCatalog.h"

// The time that is left of an offer of the catalog, and of what else is limited.
namespace OfferTime {

// False for offers without an end, too.
bool IsRunning(const CatalogItem& item);
// Ends with the offer.
Routine CountDown(Ref<Label> timer, Ptr<CatalogItem> item);
// Red in the last minute.
void Show(Label& timer, float seconds);

}  // namespace OfferTime
