/*
 * Runs the purchase views that PurchasePickerWin opens over its offers, from the picked key to the
 * thanks. HandleOnPurchasePicked looks the key up among _items and opens the view for a deck, a
 * collection, several pieces or a single offer. FadeInHero records that view together with its
 * close button, and the escape key, the closing handlers and ShowThanks rely on this pair or on
 * the view alone. ListenToHeroes has to run once beforehand, or confirmations and presses on the
 * close buttons would go unanswered.
 */
#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/picker/CardPurchaseWins.h"
#include "store/shop/picker/MultiPurchaseWin.h"
#include "store/shop/picker/PurchasePickerWin.h"
#include "ui/animation/AnimationUtils.h"

void PurchasePickerWin::ListenToHeroes() {
    for (PurchaseEvent* confirmed :
         {&_heroElement->OnPurchaseConfirm, &_collectionHeroElement->PurchasePickerElement->OnPurchaseConfirm,
          &_multiHeroElement->OnPurchaseConfirm})
        confirmed->Add(this, &PurchasePickerWin::HandleOnPurchaseConfirm);
    // The multi-purchase view fades itself out from its own close button and needs no handler
    // here.
    for (const Ref<Button>& close : {_heroCloseButton, _collectionHeroCloseButton})
        close->OnClick.Add(this, &PurchasePickerWin::HandleOnHeroCloseClick);
    _heroElement->OnItemInvalidated.Add(this, &PurchasePickerWin::HandleOnItemInvalidated);
}

// --- Opening ---

void PurchasePickerWin::HandleOnPurchasePicked(const std::string& itemKey) {
    // The projection compares the key of each item, and the first match counts. A key that is no
    // longer on offer is ignored.
    auto found = std::ranges::find(_items, itemKey, [](const Ptr<CatalogItem>& item) { return item->itemKey; });
    if (found == _items.end())
        return;
    // A deck's view may need loading first, so its hint is told without a button to point at.
    Ref<::Transform> goldButton;
    if ((*found)->HasTag("Deck"))
        StartRoutine(ShowDeckHero(*found));
    else
        goldButton = &ShowOtherHero(*found).Transform();
    if (itemKey == NewPlayer::ShopIndividualPackItemKey_)
        MenuHints::Tell(MenuHints::OnShopIndividualPackPurchaseShown, goldButton);
}

// Holding the item by value keeps it alive while the view is being created.
Routine PurchasePickerWin::ShowDeckHero(Ptr<CatalogItem> item) {
    if (!_deckHeroElement) {
        LoadingScreenRequest loadingScreen("DeckPurchaseWin",
                                           {.IsImmediate = true, .EndsImmediately = true, .HasClearBg = true});
        Answer<Ref<DeckPurchaseWin>> created;
        co_await DeckPurchaseWin::Create(&Object(), created);
        // A failed creation leaves the member null, and the next picked deck starts a new attempt.
        if (!created.Value())
            co_return;
        _deckHeroElement = created.Value();
        _deckHeroElement->PurchasePickerElement->OnPurchaseConfirm.Add(this,
                                                                       &PurchasePickerWin::HandleOnPurchaseConfirm);
        // Added only when the view is created, so closing does not run twice after a second deck.
        _deckHeroElement->GetCloseBtn().OnClick.Add(this, [this] {
            _deckHeroElement->PlayFeaturedCardAnimation(false);
            HandleOnHeroCloseClick();
        });
    }
    if (_deckHeroElement->SetData(item))
        FadeInHero(_deckHeroElement->Object(), _deckHeroElement->GetCloseBtn());
}

// Answers its gold button.
Button& PurchasePickerWin::ShowOtherHero(const Ptr<CatalogItem>& item) {
    if (item->HasTag("Collection") && CollectionPurchaseWin::HasDefinition(item->itemKey)) {
        FadeInHero(_collectionHeroElement->Object(), *_collectionHeroCloseButton);
        _collectionHeroElement->SetData(item);
        return _collectionHeroElement->PurchasePickerElement->GoldButton();
    }
    // Testing the price first avoids a division by zero and sends free items to the single view.
    // At a price of 400, 799 gold gives 1 and 800 gives 2, which is enough for several.
    const bool canBuySeveral = item->priceGold > 0 && ShopAccess::Gold().value_or(0) / item->priceGold >= 2;
    if (item->HasTag("MultiPurchase") && canBuySeveral && NewPlayer::CheckProgres_IsShopTutorialComplete()) {
        FadeInHero(_multiHeroElement->Object(), _multiHeroElement->CloseButton());
        _multiHeroElement->SetData(item);
        return _multiHeroElement->GoldButton();
    }
    // Also the way out for collections without a definition and for items whose purse or tutorial
    // rules out buying several.
    FadeInHero(_heroElement->Object(), *_heroCloseButton);
    _heroElement->SetData(item);
    _heroElement->UpdateUi();
    return _heroElement->GoldButton();
}

void PurchasePickerWin::FadeInHero(SceneObject& hero, Button& closeButton) {
    // The view being opened is spared, so picking another offer of the same sort does not switch
    // it off first.
    if (_activeHeroElement && _activeHeroElement != &hero)
        _activeHeroElement->SetActive(false);
    _activeHeroElement = &hero;
    // Kept for HandleEscape, which could not tell from the view alone which button closes it.
    _activeCloseButton = &closeButton;
    AnimationUtils::PlayFadeInAnimation(hero);
}

bool PurchasePickerWin::IsHeroShown() const {
    // The reference outlasts the fade, so being set does not yet mean being visible.
    return _activeHeroElement && _activeHeroElement->IsActive();
}

// --- Closing ---

void PurchasePickerWin::HandleOnHeroCloseClick() {
    AudioPlaybackManager::PlayGenericEvent("ui_modal_close");
    AnimationUtils::PlayFadeOutAnimation(*_activeHeroElement);
}

// An open view is closed first; only without one does the key reach the exit button of the whole
// window. It answers true in both cases.
bool PurchasePickerWin::HandleEscape() {
    (IsHeroShown() ? _activeCloseButton : _exitBtn)->Click();
    return true;
}

void PurchasePickerWin::HandleOnPurchaseConfirm(const std::string& itemKey, int32_t count, CurrencyType currency) {
    // Only the display ends here. _activeHeroElement stays set, so that ShowThanks can still see
    // which view sold the item.
    AnimationUtils::PlayFadeOutAnimation(*_activeHeroElement);
    OnPurchaseConfirmed(itemKey, count, currency);
}

void PurchasePickerWin::ShowThanks() {
    // Does nothing when the window is not visible or is already on its way out.
    if (!_isVisible || _isHiding)
        return;
    const Asset<Sprite>& wrapper = _multiHeroElement->Wrapper();
    // Both conditions are needed: the wrapper of an earlier pack remains in the multi-purchase
    // view when another view makes the sale.
    const bool arePacks = wrapper && _activeHeroElement == &_multiHeroElement->Object();
    _boughtPacks->SetActive(arePacks);
    for (const Ref<SceneObject>& pack : _boughtPacks->Children()) {
        if (arePacks)
            pack->FindChild("Picture")->GetComponent<Image>()->SetSprite(wrapper);
    }
    // The thanks fade out again by themselves, with a delay of 1 that starts once they have fully
    // appeared.
    AnimationUtils::PlayFadeInAnimation(
        *_thanks,
        {.CompleteCallback = Bound(this, [this] { AnimationUtils::PlayFadeOutAnimation(*_thanks, {.Delay = 1}); })});
}

void PurchasePickerWin::HandleOnItemInvalidated(PurchasePickerElement& element) {
    // The selected key is cleared whichever view is open, but the fade below is meant for the view
    // of the expired offer alone.
    _request.SelectedItemKey.clear();
    if (_activeHeroElement == &element.Object())
        AnimationUtils::PlayFadeOutAnimation(*_activeHeroElement);
}

void PurchasePickerWin::SetHeroesClosable(bool areClosable) {
    _heroCloseButton->SetInteractable(areClosable);
    _collectionHeroCloseButton->SetInteractable(areClosable);
    // The deck view exists only after a deck has been picked, hence the test.
    if (_deckHeroElement)
        _deckHeroElement->GetCloseBtn().SetInteractable(areClosable);
}
