/*
 * Draws one offer with its titles, price, picture and sale timer, and turns presses into events.
 * The same class serves as a tile in the grid and as the details view, and _detailsView decides
 * which texts it shows and whether the gold button picks or buys. SetData merely notes that
 * another offer has to be drawn. EachFrame then compares the store's update counter and the gold
 * with what was last drawn, and calls UpdateUi for everything or ShowPrice for the price alone.
 */
#include "store/shop/picker/PurchasePickerElement.h"

#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "store/sales/OfferTime.h"
#include "store/shop/OfferWares.h"
#include "store/shop/ShopAccess.h"
#include "ui/display/UiTickerTextAnimation.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/QuorrinWindow.h"

using ItemState = IChannelCatalogItemState;

DESCRIBE(PurchasePickerElement, _btn, _goldBtn, _goldPriceLbl, _goldIcon, _missingGoldLbl, _titleLbl, _descriptionLbl,
         _wares, _lock, _ownedIndicator, _detailsView, _saleBanner, _saleTimer);

void PurchasePickerElement::Created() {
    if (_btn)
        _btn->OnClick.Add(this, &PurchasePickerElement::HandleOnClick);
    // In the grid the gold button does the same as the tile and opens the offer instead of buying
    // it.
    _goldBtn->OnClick.Add(
        this, _detailsView ? &PurchasePickerElement::HandleOnConfirmClick : &PurchasePickerElement::HandleOnClick);
}

void PurchasePickerElement::Enabled() {
    if (_detailsView)
        AudioPlaybackManager::PlayGenericEvent("ui_modal_open");
}

void PurchasePickerElement::Disabled() {
    StopAllRoutines();
    // Timer and picture are set up anew when the element comes back.
    _forceUpdate = true;
}

void PurchasePickerElement::EachFrame() {
    // Once the player has paid, the offer would look too dear while its window fades.
    if (!_item || _isConfirmed)
        return;
    // A change of gold alone skips the full redraw, which would also restart the sale timer and
    // look at the picture again. Both paths store the values they have drawn, so the next frame
    // finds nothing to do.
    if (_forceUpdate || _lastShopUpdateCounter != ShopAccess::UpdateCounter())
        UpdateUi();
    else if (_lastGold != ShopAccess::Gold())
        ShowPrice();
}

void PurchasePickerElement::SetData(const Ptr<CatalogItem>& item) {
    // A redraw that is already due stays due. Setting the same item again asks for none, but still
    // ends the confirmed state.
    _forceUpdate |= std::exchange(_item, item) != item;
    _isConfirmed = false;
}

// --- Drawing ---

void PurchasePickerElement::UpdateUi() {
    Object().SetActive(_item != nullptr);
    // Leaves before _forceUpdate is cleared, so an element that cannot be seen yet is still drawn
    // later. It also keeps a missing item from being read below.
    if (!Object().IsActive())
        return;
    _forceUpdate = false;
    _lastShopUpdateCounter = ShopAccess::UpdateCounter();

    ShowTitles();
    ShowPrice();
    const bool isOwned = _item->itemState == ItemState::Owned;
    // A locked offer also takes presses, which it answers with a sound.
    if (_btn)
        _btn->SetInteractable(_item->itemState == ItemState::Normal || IsLocked());
    if (_lock)
        _lock->SetActive(IsLocked());
    if (_ownedIndicator)
        _ownedIndicator->SetActive(isOwned);
    constexpr float Faded = 64 / 255.f;
    _wares->GetComponent<CanvasGroup>()->SetAlpha(isOwned ? Faded : 1);
    LoadSprite();

    // The old countdown is stopped in any case, or each redraw would add another one that raises
    // OnItemInvalidated.
    _saleCount.Stop();
    if (_saleBanner) {
        _saleBanner->SetActive(OfferTime::IsRunning(*_item));
        if (_saleBanner->IsActiveSelf())
            _saleCount = StartRoutine(RunSaleTimer());
    }
    // Has to follow ShowPrice, because GetSelectable asks whether the gold button can be pressed.
    if (auto window = GetComponent<QuorrinWindow>(); window && _detailsView)
        window->SelectAsDefault(GetSelectable() ? &GetSelectable()->Object() : nullptr);
}

void PurchasePickerElement::ShowTitles() {
    if (!_titleLbl || !_descriptionLbl)
        return;
    _titleLbl->SetText(_detailsView ? _item->detailsTitle : _item->summaryTitle);
    _descriptionLbl->SetText(_detailsView ? _item->detailsDescription : _item->summaryDescription);
    if (auto ticker = _titleLbl->GetComponent<UiTickerTextAnimation>(); ticker && _detailsView)
        ticker->StartTicker(_titleLbl);
}

void PurchasePickerElement::ShowPrice() {
    const int32_t price = _item->priceGold;
    _goldPriceLbl->SetText(price > 0 ? std::to_string(price) : Localized("gauntlet.free"));
    _goldIcon->SetActive(price > 0);

    _lastGold = ShopAccess::Gold();
    // An empty optional compares as less than any number, so while the gold is unknown even a free
    // offer cannot be bought.
    const bool canBuy = _lastGold >= price && _item->itemState == ItemState::Normal;
    _goldBtn->SetInteractable(canBuy);
    constexpr Colour White{1, 1, 1, 1}, Grey{200 / 255.f, 200 / 255.f, 200 / 255.f, 128 / 255.f};
    _goldPriceLbl->SetColour(canBuy ? White : Grey);
    if (_missingGoldLbl) {
        // With a price of 500 and 320 gold, 180 is shown as missing; with 600 gold the result is
        // -100 and the label hides. Unknown gold counts as the exact price, so nothing is reported
        // missing.
        const int32_t missing = _item->itemState == ItemState::Normal ? price - _lastGold.value_or(price) : 0;
        _missingGoldLbl->Object().SetActive(missing > 0);
        _missingGoldLbl->SetText(Localized("store.missingGold", missing));
    }
}

void PurchasePickerElement::LoadSprite() {
    if (_keepsDefaultSprite)
        return _wares->Show(*_item, nullptr);
    // Only a plain image file has an address of its own.
    const bool hasOwnAddress = _imageOverride && _imageOverride->IsRawImage;
    if (!hasOwnAddress && _item->frontPageImageUrl == "") {
        _imageLoad.Stop();
        // Forgetting the source makes the next picture count as a new one.
        _imageSource = {};
        return _wares->Object().SetActive(false);
    }
    const auto source = _imageOverride.value_or(StoreImageUtils::SourceOf(*_item));
    // Three cases follow: a new source drops the old picture and loads, the same source still
    // loading is left alone, and the same source already finished is loaded again.
    if (std::exchange(_imageSource, source) != source) {
        // The picture of an earlier item may still be on its way.
        _imageLoad.Stop();
        _wares->Object().SetActive(false);
    } else if (_imageLoad.IsRunning()) {
        // Starting over at each redraw would keep setting the running load back.
        return;
    }
    // Also while one is shown: it may be the placeholder of a download that has failed.
    auto show = [this](const Asset<Sprite>& picture) { _wares->Show(*_item, picture); };
    _imageLoad = StartRoutine(StoreImageUtils::LoadStoreImageRoutine(source, show));
}

Routine PurchasePickerElement::RunSaleTimer() {
    co_await OfferTime::CountDown(_saleTimer, _item);
    // Reached only when the countdown runs to its end; stopping _saleCount earlier keeps the event
    // from being raised.
    OnItemInvalidated(*this);
}

// --- Presses ---

bool PurchasePickerElement::IsLocked() const {
    // Reads _item without a test, so callers make sure that there is one.
    return _item->itemState == ItemState::Locked || IsItemLockedByTutorial();
}

bool PurchasePickerElement::IsItemLockedByTutorial() const {
    return _item && _item->itemKey != NewPlayer::ShopIndividualPackItemKey_ && ShopAccess::IsTutorialDue();
}

Ref<Selectable> PurchasePickerElement::GetSelectable() const {
    // The gold button is the choice only while it can be pressed. Otherwise _btn is answered,
    // which may be null, as not every element has one.
    const bool canBuy = _detailsView && _goldBtn->Object().IsActiveSelf() && _goldBtn->IsInteractableSelf();
    return canBuy ? _goldBtn : _btn;
}

void PurchasePickerElement::HandleOnClick() {
    if (!_item)
        return;
    if (IsLocked())
        AudioPlaybackManager::PlayGenericEvent("globalui_nodelocked");
    else if (_item->itemState == ItemState::Normal)
        OnPurchasePicked(_item->itemKey);
}

void PurchasePickerElement::HandleOnConfirmClick() {
    if (!_item)
        return;
    // Set before the event, so that a purchase that lowers the gold at once does not redraw the
    // price. It lasts until SetData or SetForceUpdate clears it.
    _isConfirmed = _detailsView;
    if (_item->itemKey == NewPlayer::ShopIndividualPackItemKey_)
        MenuHints::Tell(MenuHints::OnShopIndividualPackPurchaseBtnPressed);
    OnPurchaseConfirm(_item->itemKey, 1, CurrencyType::Gold);
}
