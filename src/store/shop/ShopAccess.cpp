#include "store/shop/ShopAccess.h"

#include "config/GameManager.h"
#include "menu/hints/NewPlayerGuide.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"

Ref<Shop> ShopAccess::Service() {
    auto services = ServicesManager::Instance();
    return services ? services->Shop : nullptr;
}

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

void ShopAccess::Buy(int32_t price, std::function<void()> buy) {
    const int32_t gold = Gold().value_or(0);
    // A purchase that the purse cannot pay is refused elsewhere.
    if (IsTutorialDue() || price > gold || price * 2 <= gold)
        return buy();
    Notices::Offer({.TitleText = Localized("store.ask.title", price),
                    .BodyText = Localized("store.ask.text", gold - price),
                    .ConfirmBtnText = Localized("store.buy"),
                    .CancelBtnText = Localized("common.dialog.cancel"),
                    .AwaitsStillHands = true,
                    .ConfirmCallback = std::move(buy)});
}

Ptr<DeckInfo> ShopAccess::FindDeck(std::string_view itemKey) {
    for (const Ptr<DeckInfo>& deck : GameManager::Instance().Config->DeckInfo) {
        if (itemKey.starts_with(DeckPrefix) && itemKey.substr(DeckPrefix.size()) == deck->TypeName)
            return deck;
    }
    return nullptr;
}
