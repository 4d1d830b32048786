/*
 * Fills the purchase windows for preset decks and fixed collections, and moves the gamepad
 * selection between their parts. Both windows pass the item to their PurchasePickerElement and
 * hand their cards as rows to CardRows. The deck window checks its item first and also animates a
 * featured card. That card is read from the _deckInfo that SetData stores, so SetData has to
 * succeed before the methods for the card are used.
 */
#include "store/shop/picker/CardPurchaseWins.h"

#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/DeckCard.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Selection.h"
#include "store/CardRows.h"
#include "store/shop/ShopAccess.h"
#include "ui/PlatformUtils.h"
#include "ui/input/GamepadInputManager.h"

// --- A deck ---

DESCRIBE(DeckPurchaseWin, PurchasePickerElement, _closeBtn, _deckCard);

bool DeckPurchaseWin::SetData(const Ptr<CatalogItem>& item) {
    if (!item->itemKey.starts_with(ShopAccess::DeckPrefix)) {
        Log::Error(
            "Shop category items that deliver decks must follow the naming convention of \"deck_\" followed by the "
            "typenname of the deck. ItemKey:" +
            item->itemKey);
        return false;
    }
    _deckInfo = ShopAccess::FindDeck(item->itemKey);
    // An empty deck is refused too, because GetFeaturedCardIndex would give 0 - 1 = -1 for it. The
    // refusal comes before SetActive, so a bad item does not open the window.
    if (!_deckInfo || _deckInfo->Cards.empty()) {
        Log::Error("Deck not found when attempting to populate DeckPurchaseWin. ItemKey:" + item->itemKey);
        return false;
    }
    Object().SetActive(true);
    PurchasePickerElement->SetData(item);
    PurchasePickerElement->UpdateUi();
    PlayFeaturedCardAnimation(true);
    GetComponent<CardRows>()->SetRows(CardRow::OfDeck(*_deckInfo));
    return true;
}

void DeckPurchaseWin::PlayFeaturedCardAnimation(bool isActive) {
    // Ends an earlier run, which could otherwise go on scaling the card or show it again after a
    // call with false.
    Tween::StopAll(_deckCard->Transform());
    _deckCard->ToggleDisplay(false);
    if (!isActive)
        return;
    // The card stays hidden until the tween begins, then grows from a tenth to full size. With the
    // delay this takes 0.2 + 0.4 = 0.6 seconds.
    Tween::Scale(
        _deckCard->Transform(), Vector3::One,
        {.From = Vector3::One * 0.1f, .Seconds = 0.4f, .Delay = 0.2f, .Curve = Curve::StrongEaseOut, .OnBegin = [this] {
             ShowFeaturedCard();
         }});
}

Ptr<Card> DeckPurchaseWin::GetFeaturedCard() const {
    return CardRow::Named(_deckInfo->Cards[GetFeaturedCardIndex()].TypeName, 1).Card;
}

void DeckPurchaseWin::ShowFeaturedCard() {
    // Without a card the display stays off, as PlayFeaturedCardAnimation left it.
    if (Ptr<Card> card = GetFeaturedCard()) {
        _deckCard->ToggleDisplay(true);
        DeckCardContextHandler::SetContext(*_deckCard, card);
    }
}

// --- A collection ---

DESCRIBE(CollectionPurchaseWin, PurchasePickerElement);

bool CollectionPurchaseWin::HasDefinition(const std::string& itemKey) {
    return FixedCollection::Find(itemKey) != nullptr;
}

std::span<const FixedCollection::Line> CollectionPurchaseWin::GetCollection(const std::string& itemKey) {
    const FixedCollection* collection = FixedCollection::Find(itemKey);
    return collection ? collection->Cards : std::span<const FixedCollection::Line>();
}

bool CollectionPurchaseWin::GetIsPremium(const std::string& itemKey) {
    const FixedCollection* collection = FixedCollection::Find(itemKey);
    return collection && collection->IsPremium;
}

void CollectionPurchaseWin::SetData(const Ptr<CatalogItem>& item) {
    PurchasePickerElement->SetData(item);
    PurchasePickerElement->UpdateUi();
    // Stays empty for an item without a definition. SetRows is then called with no rows, and
    // nothing is logged here; HasDefinition tells beforehand.
    std::vector<CardRow> rows;
    for (const FixedCollection::Line& line : GetCollection(item->itemKey))
        rows.push_back(CardRow::Named(std::string(line.CardName), line.Copies, GetIsPremium(item->itemKey)));
    GetComponent<CardRows>()->SetRows(rows);
}

// --- The gamepad ---

DESCRIBE(CardPurchaseGamepadInput, _purchaseButtonsParent, _featuredCard);

void CardPurchaseGamepadInput::ProcessInput() {
    using enum GamepadInput::Direction;
    CardRows& rows = *GetComponent<CardRows>();
    const Ref<SceneObject> selected = Selection::Current();
    if (!selected || !rows.GetSmallCardsParent())
        return;
    const auto direction = GamepadInputManager::Instance().GetDirectionOrRepeat();
    // When this press has already moved the selection to the end of the rows, it must not lead out of them, too.
    const bool isAtEndOfRows = selected == _lastSelection && selected->IsOrLiesUnder(*rows.GetSmallCardsParent());
    // _featuredCard may be unset, or set but inactive. When it is unset, left does nothing at the
    // end of the rows; when it is inactive, LeaveRowsFor gets null and logs the reason.
    const bool hasCard = _featuredCard && _featuredCard->Object().IsActive();

    if (direction == Left && isAtEndOfRows && _featuredCard)
        LeaveRowsFor(hasCard ? _featuredCard->GetDefaultSelectable() : nullptr,
                     "featured DeckCard is not active can't select it.");
    else if (direction == Down && isAtEndOfRows)
        LeaveRowsFor(GetComponent<PurchasePickerElement>()->GetSelectable(),
                     "failed to find any active purchase button to select.");
    else if ((direction == Right && hasCard && selected->IsOrLiesUnder(_featuredCard->Object())) ||
             (direction == Up && selected->IsOrLiesUnder(*_purchaseButtonsParent)))
        rows.SetGamepadForceSmallCardSelection(true);
    // Asks anew instead of storing selected, because LeaveRowsFor may just have moved the
    // selection. If a press takes it from card A to B before this runs, the remembered A differs
    // from B, so only a later press can leave the rows.
    _lastSelection = Selection::Current();
}

void CardPurchaseGamepadInput::LeaveRowsFor(const Ref<Selectable>& control, const char* otherwise) {
    // A control that can't be selected leaves the selection in the rows. The reason is logged only
    // where gamepads are allowed.
    if (!control || !control->IsInteractable()) {
        if (PlatformUtils::IsGamepadAllowed())
            Log::Info(Format("{0}.ProcessInput() {1}",
                             _featuredCard ? "DeckPurchaseWinGamepadInput" : "CollectionPurchaseWinGamepadInput",
                             otherwise));
        return;
    }
    GetComponent<CardRows>()->SetGamepadForceSmallCardSelection(false);
    control->Select();
}
