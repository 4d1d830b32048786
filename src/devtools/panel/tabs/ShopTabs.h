#pragma once

#include "devtools/panel/LongList.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/shop/ShopCatalog.h"

namespace PanelTabs {

// What gold and tickets are spent on: the shop and the arenas.
class ShopTabs : PanelTab {
public:
    using PanelTab::PanelTab;

    void DrawGUIShop();
    void DrawGUIArena();

private:
    void DrawItem(const CatalogItem& item);

    LongList _catalog;
    bool _enablePurchaseButtons = true;
    Vector2 _arenaScrollPos;
};

}  // namespace PanelTabs
