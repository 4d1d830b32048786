#pragma once

#include <optional>

#include "engine/Component.h"
#include "store/shop/StoreImageUtils.h"
#include "store/shop/StoreOpenRequest.h"

class OfferWares;

// The item's key, how many of it, and what pays.
using PurchaseEvent = Event<const std::string&, int32_t, CurrencyType>;

// One offer with its picture and price. In the grid a press picks it; in the details view its gold button buys it.
class PurchasePickerElement : public Component {
    DESCRIBED(PurchasePickerElement, Component)

public:
    Event<const std::string&> OnPurchasePicked;
    // Raised when the time of the offer is over.
    Event<PurchasePickerElement&> OnItemInvalidated;
    PurchaseEvent OnPurchaseConfirm;

    // A visible element draws another offer in its next frame. To hide it (without an item), or to bring it back, call
    // UpdateUi.
    void SetData(const Ptr<CatalogItem>& item);
    // An offer whose purchase has failed follows the purse again.
    void SetForceUpdate() {
        _forceUpdate = true;
        _isConfirmed = false;
    }
    void UpdateUi();

    // Shows the picture with that key from a bundle, or the one at that address, instead of the item's own.
    void SetImageOverride(const std::string& url, const std::string& imageKey) {
        _imageOverride = {.Url = url, .Key = imageKey};
    }
    void SetRawImageOverride(const std::string& url) { _imageOverride = {.Url = url, .IsRawImage = true}; }
    // Keeps the picture of the template, whatever the item.
    void SetDefaultSprite() { _keepsDefaultSprite = true; }

    OfferWares& Wares() const { return *_wares; }
    Ref<Selectable> GetSelectable() const;
    // The store's lesson sells only its own pack.
    bool IsItemLockedByTutorial() const;
    Button& GoldButton() const { return *_goldBtn; }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    bool IsLocked() const;
    void ShowTitles();
    void ShowPrice();
    void LoadSprite();
    Routine RunSaleTimer();
    void HandleOnClick();
    void HandleOnConfirmClick();

    Ref<Button> _btn;
    Ref<Button> _goldBtn;
    Ref<Label> _goldPriceLbl;
    Ref<SceneObject> _goldIcon;
    // Exists only in the view of a single offer.
    Ref<Label> _missingGoldLbl;
    Ref<Label> _titleLbl;
    Ref<Label> _descriptionLbl;
    Ref<OfferWares> _wares;
    Ref<SceneObject> _lock;
    Ref<SceneObject> _ownedIndicator;
    bool _detailsView = false;
    Ref<SceneObject> _saleBanner;
    Ref<Label> _saleTimer;

    Ptr<CatalogItem> _item;
    bool _isConfirmed = false;
    int32_t _lastShopUpdateCounter = 0;
    std::optional<int32_t> _lastGold;
    bool _forceUpdate = false;
    bool _keepsDefaultSprite = false;
    std::optional<StoreImageUtils::Source> _imageOverride;
    StoreImageUtils::Source _imageSource;
    RoutineHandle _imageLoad;
    RoutineHandle _saleCount;
};
