/*
 * Decides which promo panels and whether the personal offer are on view. ShowPromotions subscribes
 * one update to the shop's changes and runs it once; the update has ShowCurrent judge every panel.
 * MeetsCriteria does more than answer: it stores the item that the click and the timer then use.
 * An expired timer leads through a shop refresh back to the same update.
 */
#include "modes/landing/PromoPanelWidget.h"

#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "store/sales/OfferTime.h"
#include "store/sales/SaleTimerWidget.h"
#include "store/sales/TargetedSaleWidget.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "ui/PubSubHandlerLifecycleHandler.h"

DESCRIBE(PromoPanelWidget, _promoType, _saleTimerWidget, _button, _shopKeys);

// Null without a shop service as well as without a catalog, so callers need only one check.
static Ptr<ShopCatalog> Catalog() {
    return ShopAccess::Service() ? ShopAccess::Service()->ChannelCatalog() : nullptr;
}

static Ptr<CatalogItem> FindFirstValidShopItem(const std::vector<std::string>& keys) {
    Ptr<ShopCatalog> catalog = Catalog();
    if (!catalog)
        return nullptr;
    // The order of the keys is their priority. With keys A, B and C, where A is owned and B has 0
    // seconds left, C is chosen if the catalog holds it.
    for (const std::string& key : keys) {
        if (ShopAccess::Service()->OwnsShopItem(key))
            continue;
        for (const Ptr<CatalogItem>& item : catalog->items) {
            if (item->itemKey == key && (!item->HasExpirationTime() || item->GetRemainingSeconds() >= 1))
                return item;
        }
    }
    return nullptr;
}

void PromoPanelWidget::Created() {
    // The item is read at the click, so the key is that of the item featured now.
    _button->OnClick.Add(this, [this] { OnPromoPanelClick(_promoType, _shopItem ? _shopItem->itemKey : ""); });
    _saleTimerWidget->OnTimerExpired.Add(
        this, [this] { ShopAccess::Service()->Refresh(Bound(this, [this] { OnPromoPanelTimerExpired(); })); });
}

void PromoPanelWidget::ShowTimer() {
    const bool isLimited = _shopItem && OfferTime::IsRunning(*_shopItem);
    // The callback holds its own pointer to the item, so the countdown stays with that item even
    // when _shopItem changes, until data is set again.
    if (isLimited)
        _saleTimerWidget->SetData([item = _shopItem] {
            return OfferTime::IsRunning(*item) ? static_cast<float>(item->GetRemainingSeconds()) : -1;
        });
    _saleTimerWidget->Object().SetActive(isLimited);
}

bool PromoPanelWidget::MeetsCriteria() {
    // The choice must come before ShowTimer, which looks at the chosen item.
    _shopItem = FindFirstValidShopItem(_shopKeys);
    ShowTimer();
    // A panel without keys depends on no item and qualifies at all times.
    return _shopKeys.empty() || _shopItem;
}

static void ShowCurrent(const std::vector<Ref<PromoPanelWidget>>& panels, TargetedSaleWidget& saleWidget,
                        const std::vector<Ref<SceneObject>>& hiddenBySale) {
    constexpr int MostPanels = 2;
    int shown = 0;
    for (const Ref<PromoPanelWidget>& panel : panels) {
        // MeetsCriteria stands first so that panels beyond the limit also renew their item and
        // timer. Of panels A, B, C and D with B failing, A and C are shown; D is judged too, but
        // stays hidden because two are already on view.
        bool isShown = panel->MeetsCriteria() && shown < MostPanels;
        panel->Object().SetActive(isShown);
        shown += isShown;
    }

    Ptr<ShopCatalog> catalog = Catalog();
    Ptr<TargetedSale> sale = catalog ? catalog->activeTargetedSale : nullptr;
    bool isRunning = sale && sale->CurrentSecondsRemaining() > 0;
    for (const Ref<SceneObject>& object : hiddenBySale)
        object->SetActive(!isRunning);
    // The tile gets its offer before it is switched on. Without a running offer it keeps its old
    // data and is hidden.
    if (isRunning)
        saleWidget.SetData(sale);
    saleWidget.Object().SetActive(isRunning);
}

std::vector<Ref<PromoPanelWidget>> PromoPanelWidget::ShowPromotions(Component& window, const SceneObject& panelParent,
                                                                    const Ref<TargetedSaleWidget>& saleWidget,
                                                                    const std::vector<Ref<SceneObject>>& hiddenBySale) {
    const auto panels = panelParent.GetComponentsInChildren<PromoPanelWidget>(Inactive::Include);
    // Everything is captured by value, since the handlers run long after the parameters and locals
    // here are gone.
    auto update = [=] { ShowCurrent(panels, *saleWidget, hiddenBySale); };
    for (const Ref<PromoPanelWidget>& panel : panels) {
        // Before the panel raises this event, it has fetched the catalog anew.
        panel->OnPromoPanelTimerExpired.Add(&window, update);
        panel->Object().SetActive(false);
    }
    saleWidget->OnTimerExpired.Add(&window, update);
    if (auto purchases = PurchaseController::Instance())
        purchases->OnPurchaseSuccess.Add(&window, update);
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(window.Object())
        ->RegisterHandler("shop_refresh", [update](const auto&...) { update(); });
    // This first run decides what is visible, as the loop above has hidden every panel.
    update();
    return panels;
}
