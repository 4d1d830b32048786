/*
 * Fills two dialogs in windows supplied by their callers: one displays a card back and offers to
 * select it, the other tells how a deck copy went. Each sets the title, opens the window with its
 * own object and fills in its remaining parts afterwards. Selecting a back is only announced
 * through OnCardBackSelected; UpdateSelectedUi reads the current selection from CardBacks to set
 * the button and the card.
 */
#include "collection/popups/SmallPopups.h"

#include "collection/cards/CardBacks.h"
#include "collection/decks/DeckLooks.h"
#include "config/GameManager.h"
#include "config/looks/CardSharedGraphics.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(CardBackPopupController, _cardHolder, _uiDeckCard, _unlockText, _setCardBackButton);
DESCRIBE(CopyDeckPopupController, _copiedDeckTile, _resultMsg, _newDeckName);

void CardBackPopupController::Created() {
    _uiDeckCard->ToggleInteractability(false);
    // The key is asked from the card at the time of the press, so this one handler serves
    // whichever back is displayed then.
    _setCardBackButton->OnClick.Add(this, [this] { OnCardBackSelected(_uiDeckCard->GetCardBackItemKey()); });
}

void CardBackPopupController::Show(const std::string& cardBackItemKey, UIPopupWindow& popupWindow) {
    Ptr<CardBackData> back = GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(cardBackItemKey);
    // Gaps in the data show up as text instead of stopping the dialog. For a key "x" without data,
    // title and unlock text both start from "NO DATA:x"; with data but an empty name key, the
    // title uses "NO LOC:x".
    std::string titleKey = back ? back->NameTextKey.RawKey : "NO DATA:" + cardBackItemKey;
    std::string unlockKey = back ? back->UnlockTextKey.RawKey : titleKey;
    popupWindow.SetTitleText(Localized(titleKey.empty() ? "NO LOC:" + cardBackItemKey : titleKey));
    // Set before the window is shown, so the card shrinks as soon as hiding begins, not once the
    // window is gone.
    popupWindow.SetBeginHideCallback(Bound(this, [this] { AnimationUtils::PlayQuickShrinkAnimation(*_cardHolder); }));
    popupWindow.Show({.Object = &Object(),
                      .ShowCloseBtn = true,
                      .ClickingBackgroundTriggersHide = true,
                      .DefaultSelectable = &_setCardBackButton->Object()});
    _unlockText->SetKey(unlockKey.empty() ? "NO LOC:" : unlockKey);
    _cardHolder->SetActive(true);
    UpdateSelectedUi(cardBackItemKey);
    AnimationUtils::PlayQuickGrowAnimation(*_cardHolder);
}

void CardBackPopupController::UpdateSelectedUi(const std::string& cardBackItemKey) {
    bool isSelected = CardBacks::Selected() == cardBackItemKey;
    // The button is there only for a back that can be chosen and is not chosen yet. Both
    // conditions are read at this moment, so a later change of selection shows only after another
    // call.
    _setCardBackButton->Object().SetActive(!isSelected && CardBacks::IsAvailable(cardBackItemKey));
    _uiDeckCard->ShowCardBack(cardBackItemKey, isSelected);
}

void CopyDeckPopupController::Show(bool copySuccess, const Ptr<InventoryDeck>& copiedDeck,
                                   const std::string& newDeckName, UIPopupWindow& popupWindow) {
    // Both the flag and the deck are needed. Everything below follows this one value, so title,
    // message and visible parts cannot contradict each other.
    bool isCopied = copySuccess && copiedDeck;
    popupWindow.SetTitleText(
        Localized(isCopied ? "deckbuilder.ui.copyDeck.header" : "deckbuilder.ui.copyDeck.error.header"));
    popupWindow.SetConfirmButtonText(Localized("common.dialog.ok"));
    popupWindow.Show({.Object = &Object(), .ShowConfirmBtn = true, .TellsOfFailure = !isCopied});
    _resultMsg->SetKey(isCopied ? "deckbuilder.ui.copyDeck.success" : "deckbuilder.ui.copyDeck.error.body");
    _newDeckName->Object().SetActive(isCopied);
    _copiedDeckTile->Object().SetActive(isCopied);
    // The tile is filled from *copiedDeck, so this return also guards against a null deck.
    if (!isCopied)
        return;
    _newDeckName->SetText(UIDeckUtils::GetUnparsedDeckName(newDeckName));
    _copiedDeckTile->SetData(*copiedDeck);
    _copiedDeckTile->SetDeckName(newDeckName);
    _copiedDeckTile->SetPressable(false);
}
