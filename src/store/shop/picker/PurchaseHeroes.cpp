/*
 * Opens the purchase view that suits a picked offer, passes the confirmed purchase on and later
 * flies the goods to a counter in the menu bars. Show sends decks to a view that is loaded on
 * demand and leaves the choice among the other three to ShowOther. FadeIn records the open view in
 * _activeHeroElement, which closing, confirming and the thanks then work on. That reference and
 * _item outlast the fade, because ShowThanks needs them to tell what was sold and from which view.
 * Created has to run before all this, since it connects the views and notes where the bought wares
 * rest.
 */
#include "store/shop/picker/PurchaseHeroes.h"

#include <utility>

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "store/shop/OfferWares.h"
#include "store/shop/ShopAccess.h"
#include "store/shop/picker/CardPurchaseWins.h"
#include "store/shop/picker/MultiPurchaseWin.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

// The counter in the bars that the item flies to. None for what the player unpacks next, as a reward.
static Ref<Transform> FindCounter(const CatalogItem& item) {
    const MainMenuOverlayController& bars = *MainMenuOverlayController::Instance();
    // The ticket tag is tested first, so an item that has both tags flies to the tickets.
    if (item.HasTag("EventTicket"))
        return bars.GetTicketsBtnTransform();
    return item.HasTag("Pack") || item.HasTag("HasPacks") ? bars.GetOpenPacksBtnTransform() : nullptr;
}

// Brings the wares back from where the last purchase has carried them.
static void PutBack(SceneObject& wares, const Vector3& place) {
    // A flight still under way would go on moving the wares after they are put back, so it is
    // stopped first. Place and scale are the two things CarryOff changes.
    Tween::StopAll(wares.Transform());
    wares.Transform().SetLocalPosition(place);
    wares.Transform().SetLocalScale(Vector3::One);
}

DESCRIBE(PurchaseHeroes, _heroElement, _collectionHeroElement, _multiHeroElement, _heroCloseButton,
         _collectionHeroCloseButton, _thanks, _boughtPacks, _boughtWares);

void PurchaseHeroes::Created() {
    // The deck view is missing here because it does not exist yet; ShowDeck connects it once it is
    // loaded.
    for (PurchaseEvent* confirmed :
         {&_heroElement->OnPurchaseConfirm, &_collectionHeroElement->PurchasePickerElement->OnPurchaseConfirm,
          &_multiHeroElement->OnPurchaseConfirm})
        confirmed->Add(this, &PurchaseHeroes::HandleOnPurchaseConfirm);
    // The multi-purchase view is not in this list, as it handles its close button itself.
    for (const Ref<Button>& close : {_heroCloseButton, _collectionHeroCloseButton})
        close->OnClick.Add(this, &PurchaseHeroes::HandleOnCloseClick);
    // The places are noted before the first flight moves anything. They are kept in the order of
    // the children, which LayOutBoughtWares relies on when it uses one index for both.
    for (const Ref<SceneObject>& pack : _boughtPacks->Children())
        _packPlaces.push_back(pack->Transform().LocalPosition());
    _waresPlace = _boughtWares->Transform().LocalPosition();
    _heroElement->OnItemInvalidated.Add(this, [this](PurchasePickerElement& element) {
        // The time of an offer can run out after another view has taken over, and that view must
        // stay open.
        if (_activeHeroElement == &element.Object())
            FadeOut();
    });
}

// --- Opening ---

void PurchaseHeroes::Show(const Ptr<CatalogItem>& item) {
    _item = item;
    if (item->HasTag("Pack"))
        AudioPlaybackManager::PlayFxSfxAudio(item->itemKey.ends_with("premium") ? "shop_glass" : "shop_paper", 0);
    // Stays null for a deck, whose view may still be loading when the hint is told.
    Ref<::Transform> goldButton;
    if (item->HasTag("Deck"))
        StartRoutine(ShowDeck(item));
    else
        goldButton = &ShowOther(item);
    if (item->itemKey == NewPlayer::ShopIndividualPackItemKey_)
        MenuHints::Tell(MenuHints::OnShopIndividualPackPurchaseShown, goldButton);
}

// The item is taken by value because the routine outlives the call: its own copy keeps the item
// alive across the wait.
Routine PurchaseHeroes::ShowDeck(Ptr<CatalogItem> item) {
    // Loading and connecting happen in the same branch, so later decks reuse the view without
    // adding the handlers twice.
    if (!_deckHeroElement) {
        LoadingScreenRequest loadingScreen("DeckPurchaseWin",
                                           {.IsImmediate = true, .EndsImmediately = true, .HasClearBg = true});
        auto loaded = WinManager::Instance()->PreloadWin("DeckPurchaseWin");
        co_await loaded;
        // After a failed load _deckHeroElement is still null, so the next deck that is picked
        // tries again.
        if (!loaded.Value())
            co_return;
        loaded.Value()->SetParent(&Object(), Placement::KeepLocal);
        _deckHeroElement = loaded.Value()->GetComponent<DeckPurchaseWin>();
        _deckHeroElement->PurchasePickerElement->OnPurchaseConfirm.Add(this, &PurchaseHeroes::HandleOnPurchaseConfirm);
        _deckHeroElement->GetCloseBtn().OnClick.Add(this, [this] {
            _deckHeroElement->PlayFeaturedCardAnimation(false);
            HandleOnCloseClick();
        });
    }
    // The view opens only if it accepts the deck; otherwise whatever was shown before stays.
    if (_deckHeroElement->SetData(item))
        FadeIn(_deckHeroElement->Object(), _deckHeroElement->GetCloseBtn());
}

// Shows the view for all offers but decks, and answers its gold button.
::Transform& PurchaseHeroes::ShowOther(const Ptr<CatalogItem>& item) {
    // A collection without a definition falls through and is offered like an ordinary item.
    if (item->HasTag("Collection") && CollectionPurchaseWin::HasDefinition(item->itemKey)) {
        FadeIn(_collectionHeroElement->Object(), *_collectionHeroCloseButton);
        _collectionHeroElement->SetData(item);
        return _collectionHeroElement->PurchasePickerElement->GoldButton().Transform();
    }
    // The 64-bit factor keeps the product from overflowing: twice a price of 1,500,000,000 no
    // longer fits into 32 bits. Gold that is not known counts as 0.
    const bool canBuySeveral = ShopAccess::Gold().value_or(0) >= 2LL * item->priceGold;
    if (item->HasTag("MultiPurchase") && canBuySeveral && NewPlayer::CheckProgres_IsShopTutorialComplete()) {
        FadeIn(_multiHeroElement->Object(), _multiHeroElement->CloseButton());
        _multiHeroElement->SetData(item);
        return _multiHeroElement->GetGoldButtonTransform();
    }
    FadeIn(_heroElement->Object(), *_heroCloseButton);
    _heroElement->SetData(item);
    // Draws at once; SetData alone would leave the new offer to the element's next frame.
    _heroElement->UpdateUi();
    return _heroElement->GoldButton().Transform();
}

// A different view that is still open vanishes without a fade, so that two never overlap.
// Reopening the same one skips this.
void PurchaseHeroes::FadeIn(SceneObject& hero, Button& closeButton) {
    if (_activeHeroElement != &hero)
        HideAtOnce();
    _activeHeroElement = &hero;
    // Cancelling clicks the close button, so it runs the same handlers as a press. The handler
    // holds a reference to that button, which therefore has to live as long as the view, and it is
    // replaced at each opening.
    hero.GetComponent<QuorrinWindow>()->CancelHandler = [&closeButton](UiEvent& event) {
        event.Use();
        closeButton.Click();
    };
    AnimationUtils::PlayFadeInAnimation(hero);
}

void PurchaseHeroes::SetClosable(bool areClosable) {
    _heroCloseButton->SetInteractable(areClosable);
    _collectionHeroCloseButton->SetInteractable(areClosable);
    if (_deckHeroElement)
        _deckHeroElement->GetCloseBtn().SetInteractable(areClosable);
}

// --- Closing ---

void PurchaseHeroes::HideAtOnce() {
    if (_activeHeroElement)
        _activeHeroElement->SetActive(false);
}

// Needs a view to have been opened before, since the reference is not tested.
void PurchaseHeroes::FadeOut() {
    AnimationUtils::PlayFadeOutAnimation(*_activeHeroElement);
}

void PurchaseHeroes::HandleOnCloseClick() {
    AudioPlaybackManager::PlayGenericEvent("ui_modal_close");
    FadeOut();
}

// The view fades before the outcome is known. Its count and pictures stay in place for ShowThanks.
void PurchaseHeroes::HandleOnPurchaseConfirm(const std::string& itemKey, int32_t count, CurrencyType currency) {
    AnimationUtils::PlayFadeOutAnimation(*_activeHeroElement, {.KeepsPointer = true});
    OnPurchaseConfirmed(itemKey, count, currency);
}

void PurchaseHeroes::ShowThanks() {
    // An empty list means there is nothing to carry, and the thanks then appear alone.
    if (const std::vector<Ref<SceneObject>> wares = LayOutBoughtWares(); !wares.empty())
        StartRoutine(CarryOff(wares, FindCounter(*_item)));
    // The last thanks may still stand. The coins roll, and the till rings, only when they come anew.
    _thanks->SetActive(false);
    AudioPlaybackManager::PlayFxSfxAudio("shop_thanks", 0);
    AudioPlaybackManager::PlayGenericEvent("ui_reward");
    AnimationUtils::PlayFadeInAnimation(
        *_thanks,
        {.CompleteCallback = Bound(this, [this] { AnimationUtils::PlayFadeOutAnimation(*_thanks, {.Delay = 1}); })});
}

// Puts what was bought where it is carried off from. None for decks and collections.
std::vector<Ref<SceneObject>> PurchaseHeroes::LayOutBoughtWares() {
    const Asset<Sprite>& wrapper = _multiHeroElement->Wrapper();
    // The wrapper alone proves nothing: the multi-purchase view keeps that of an earlier pack
    // while another view makes the sale.
    const bool areByThePiece = _activeHeroElement == &_multiHeroElement->Object();
    const bool arePacks = wrapper && areByThePiece;
    _boughtPacks->SetActive(arePacks);
    _boughtWares->Object().SetActive(false);
    if (arePacks) {
        const int32_t count = _multiHeroElement->Count();
        const std::vector<Ref<SceneObject>> packs = _boughtPacks->Children();
        for (size_t i = 0; i < packs.size(); i++) {
            packs[i]->FindChild("Picture")->GetComponent<Image>()->SetSprite(wrapper);
            // One pack shows just the middle one, two show the others without it, and three or
            // more show them all.
            packs[i]->SetActive(packs[i]->Name() == "Middle" ? count != 2 : count > 1);
            PutBack(*packs[i], _packPlaces[i]);
        }
        // Hidden packs are in the list too. They take part in the flight unseen and keep their
        // share of the delays.
        return packs;
    }
    // Decks and collections end here, as does a call before any offer was shown.
    if (!_item || !(areByThePiece || _activeHeroElement == &_heroElement->Object()))
        return {};
    const OfferWares& wares = areByThePiece ? _multiHeroElement->Wares() : _heroElement->Wares();
    // Their picture is that of an earlier offer while this one shows none.
    if (!wares.Object().IsActiveSelf())
        return {};
    PutBack(_boughtWares->Object(), _waresPlace);
    _boughtWares->Show(*_item, wares.Picture());
    return {&_boughtWares->Object()};
}

// Carries the wares to their counter in the bars.
Routine PurchaseHeroes::CarryOff(std::vector<Ref<SceneObject>> wares, Ref<::Transform> counter) {
    constexpr float Stay = 1, Between = 0.07f, Flight = 0.35f, Beat = 0.4f;
    constexpr int Beats = 3;
    // Without a counter the wares stay where they were laid out.
    if (!counter)
        co_return;
    co_await WaitSeconds(Stay);
    for (size_t i = 0; i < wares.size(); i++) {
        // Three packs set off at 0, 0.07 and 0.14 seconds, so the last one lands 0.49 seconds
        // after the first has left.
        const float delay = Between * static_cast<float>(i);
        Tween::Position(wares[i]->Transform(), counter->Position(),
                        {.Seconds = Flight, .Delay = delay, .Curve = Curve::EaseIn});
        Tween::Scale(wares[i]->Transform(), Vector3::One * 0.15f, {.Seconds = Flight, .Delay = delay});
    }
    // Waits for the first arrival only; the counter already beats while the later wares are still
    // landing.
    co_await WaitSeconds(Flight);
    for (int beat = 0; beat < Beats; beat++) {
        // Each beat jumps to 1.25 and eases back to full size before the next begins, so the
        // counter ends unscaled.
        Tween::Scale(*counter, Vector3::One, {.From = Vector3::One * 1.25f, .Seconds = Beat, .Curve = Curve::EaseOut});
        co_await WaitSeconds(Beat);
    }
}
