#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/ui/Button.h"

class SaleTimerWidget;
class TargetedSaleWidget;
struct CatalogItem;

// A tile that features something, as long as that can be had.
class PromoPanelWidget : public Component {
    DESCRIBED(PromoPanelWidget, Component)

public:
    NESTED_ENUM(PromoType, int32_t, Arena, FeaturedItems, ShopItem, Quellin, Packs);

    // Tells the key of the featured item; empty when there is none.
    Event<PromoType, const std::string&> OnPromoPanelClick;
    Event<> OnPromoPanelTimerExpired;

    // Also chooses the item to feature, since each may sell out.
    bool MeetsCriteria();
    void SetInteractable(bool interactable) { _button->SetInteractable(interactable); }

    // Shows the first two panels below the parent that meet their criteria, and the personal offer while it runs. Does
    // so anew with each change in the shop, as long as the window lives. Answers all panels.
    static std::vector<Ref<PromoPanelWidget>> ShowPromotions(Component& window, const SceneObject& panelParent,
                                                             const Ref<TargetedSaleWidget>& saleWidget,
                                                             const std::vector<Ref<SceneObject>>& hiddenBySale);

private:
    void Created() override;
    void ShowTimer();

    PromoType _promoType = PromoType::Arena;
    Ref<SaleTimerWidget> _saleTimerWidget;
    Ref<Button> _button;
    std::vector<std::string> _shopKeys;

    Ptr<CatalogItem> _shopItem;
};
