#pragma once

#include <span>

#include "engine/Component.h"
#include "services/features/shop/ShopCatalog.h"

class OfferWares;

// Takes turns between featured offers and plain packs or tickets; each kind goes round in the order of the catalog.
class FeaturedRotation {
public:
    const Ptr<CatalogItem>& CurrentItem() const { return _currentItem; }
    void PickCurrentItem(std::span<const Ptr<CatalogItem>> items);

private:
    void Take(const Ptr<CatalogItem>& item);

    Ptr<CatalogItem> _currentItem;
    int _lastSpecialItemIndex = -1;
    int _lastNonSpecialItemIndex = -1;
    // The last turn was that of a plain offer, and there was none.
    bool _hasMissedPlainItem = false;
};

// The large tile of the store, which shows another offer every few seconds.
class StoreWinFeaturedItem : public Component {
    DESCRIBED(StoreWinFeaturedItem, Component)

public:
    // None when nothing can be featured.
    const Ptr<CatalogItem>& CurrentItem() const { return _rotation.CurrentItem(); }

private:
    void Created() override;
    void Enabled() override;
    Routine Rotate();
    void Show(const Ptr<CatalogItem>& item);
    Routine ChangeWares(Ptr<CatalogItem> item);
    Routine RunSaleTimer(Ptr<CatalogItem> item);

    Ref<OfferWares> _wares;
    Ref<Rectangle> _stand;
    // The shopkeeper, who puts out the wares and looks over them.
    Ref<Rectangle> _keeper;
    Ref<Label> _title;
    Ref<Label> _desc;
    float _secondsForEach = 5;
    Ref<SceneObject> _saleBanner;
    Ref<Label> _saleTimer;

    // The keeper greets once in each visit, and not with every offer.
    bool _hasGreeted = false;
    // How high the two are when nothing moves.
    float _standAtRest = 0;
    float _keeperAtRest = 0;
    FeaturedRotation _rotation;
    RoutineHandle _change;
    RoutineHandle _saleCount;
};
