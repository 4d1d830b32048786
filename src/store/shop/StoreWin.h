#pragma once

#include <array>

#include "engine/Component.h"
#include "store/shop/StoreOpenRequest.h"

class StoreWinFeaturedItem;

// The stall: one tile for each section of the store, around the featured offer.
class StoreWin : public Component {
    DESCRIBED(StoreWin, Component)

public:
    static ShopCategory GetShopCategoryFromItem(const CatalogItem& item);

private:
    void Created() override;
    void Enabled() override;
    void LinkButtons();
    // Opens the section, or tells that the player owns all of it.
    void OpenSection(ShopCategory category, const Button& opened);
    void HandleHighlightsClick();

    Ref<Button> _highlightsBtn;
    Ref<Button> _packsBtn;
    Ref<Button> _storyBtn;
    Ref<Button> _specialOffersBtn;
    Ref<Button> _eventTicketsBtn;
    Ref<StoreWinFeaturedItem> _storeWinFeaturedItem;
    Ref<SceneObject> _storyOwnedOverlay;
    Ref<SceneObject> _storyOwnedBanner;
    Ref<SceneObject> _storyOwnedFx;
    Ref<SceneObject> _specialOffersOwnedOverlay;
    Ref<SceneObject> _specialOffersOwnedBanner;
    Ref<SceneObject> _specialOffersOwnedFx;
};

// The player's gold, unopened packs and tickets, for windows that cover the bars of the menu.
class StoreHeader : public Component {
    DESCRIBED(StoreHeader, Component)

private:
    void EachFrame() override;

    Ref<Label> _goldLbl;
    Ref<Label> _packsLbl;
    Ref<Label> _ticketsLbl;

    std::array<int32_t, 3> _shown{};
};
