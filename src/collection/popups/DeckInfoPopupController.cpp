/*
 * Fills a dialog with one deck and passes the player's actions on as events. Show remembers the
 * deck's id and gives the window its callbacks; the delete button and the confirm handler then
 * raise their events with that id. Stepping through pictures changes only the pending image id and
 * the displayed sprite until the player confirms.
 */
#include "collection/popups/DeckInfoPopupController.h"

#include "assets/UIResourceManager.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckMagicaCosts.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/TextField.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(DeckInfoPopupController, ButtonDeleteDeck, ButtonNextImage, ButtonPrevImage, DeckNameInput, DeckIconImage,
         MagicaCostsWidget, DeckAttributeImages);

void DeckInfoPopupController::Created() {
    ButtonDeleteDeck->OnClick.Add(this, [this] { _onDeleteDeckPressedCallback(_deckId); });
    ButtonNextImage->OnClick.Add(this, [this] { StepImage(1); });
    ButtonPrevImage->OnClick.Add(this, [this] { StepImage(-1); });
}

void DeckInfoPopupController::Show(InventoryDeck& deck, UIPopupWindow& popupWindow) {
    _deckId = deck.id;
    // Set back on each opening, so steps made for an earlier deck do not carry over to this one.
    _pendingDeckImageId = 0;
    DeckNameInput->SetText(deck.DisplayName());
    UIDeckUtils::UpdateDeckAttributeImages(UIDeckUtils::ColorsOf(deck), DeckAttributeImages, false);
    MagicaCostsWidget->UpdateUI(deck);
    popupWindow.SetTitleText("DECK INFO");
    popupWindow.SetConfirmButtonText("OK");
    popupWindow.SetConfirmCallback(Bound(this, &DeckInfoPopupController::HandleConfirmed));
    popupWindow.SetHideCallback(Bound(this, [this] { Object().SetActive(false); }));
    popupWindow.Show(
        {.Object = &Object(), .ShowCloseBtn = true, .ShowConfirmBtn = true, .ClickingBackgroundTriggersHide = true});
    DeckNameInput->Focus();
}

void DeckInfoPopupController::StepImage(int32_t step) {
    _pendingDeckImageId += step;
    Ptr<Card> card = GameManager::Instance().GetCard(_pendingDeckImageId);
    // The id has already moved on when no card is found. The picture stays, and the next press
    // goes one further: after a missing 11 it tries 12, so gaps can be stepped across.
    if (!card)
        return;
    // Ends the wait for an earlier picture, which could otherwise arrive late and replace the
    // newer one. The placeholder stands in until the requested sprite comes.
    StopAllRoutines();
    DeckIconImage->SetSprite(UIResourceManager::Instance()->invalidImageSprite);
    StartRoutine(UIResourceManager::RequestCardImageSprite(card, Bound(DeckIconImage.Get(), &Image::SetSprite)));
}

// Raises both events on each confirmation, name first, without comparing with the old values.
// Listeners must expect a name that has not changed.
void DeckInfoPopupController::HandleConfirmed() {
    _onDeckNameChangedCallback(_deckId, DeckNameInput->Text());
    _onDeckImageChangedCallback(_deckId, _pendingDeckImageId);
}
