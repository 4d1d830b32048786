/*
 * Gathers the store's questions to services and configuration in one place. Items and the update
 * counter go through Service and fall back to an empty list or zero when it gives nothing.
 */
#include "store/shop/ShopAccess.h"

#include "config/GameManager.h"
#include "menu/hints/NewPlayerGuide.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"

Ref<Shop> ShopAccess::Service() {
    auto services = ServicesManager::Instance();
    return services ? services->Shop : nullptr;
}

// This is a view into the catalog's own list, not a copy, so don't keep it beyond the current use.
std::span<const Ptr<CatalogItem>> ShopAccess::Items() {
    if (Ref<Shop> shop = Service(); shop && shop->ChannelCatalog())
        return shop->ChannelCatalog()->items;
    return {};
}

int32_t ShopAccess::UpdateCounter() {
    return Service() ? Service()->ShopUpdateCounter() : 0;
}

std::optional<int32_t> ShopAccess::Gold() {
    auto services = ServicesManager::Instance();
    if (!services || !services->Profile || !services->Profile->IsReady())
        return std::nullopt;
    return services->Profile->ProfileDescription().gold;
}

bool ShopAccess::IsTutorialDue() {
    return NewPlayerGuide::Get().CanStartShopTutorial(false);
}

Ptr<DeckInfo> ShopAccess::FindDeck(std::string_view itemKey) {
    for (const Ptr<DeckInfo>& deck : GameManager::Instance().Config->DeckInfo) {
        // The rest of the key must match completely: "deck_Fire" finds the type name "Fire", but
        // not "FireStorm".
        if (itemKey.starts_with(DeckPrefix) && itemKey.substr(DeckPrefix.size()) == deck->TypeName)
            return deck;
    }
    return nullptr;
}
