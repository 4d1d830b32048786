/*
 * Reports the outcome of a deck copy in a window that the caller passes in. One flag, worked out
 * first, picks the title, the message and whether the new deck's name and tile are visible. The
 * deck is read only on success.
 */
#include "collection/popups/CopyDeckPopupController.h"

#include "collection/decks/DeckLooks.h"
#include "engine/ui/Label.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(CopyDeckPopupController, _copiedDeckTile, _resultMsg, _newDeckName);

void CopyDeckPopupController::Show(bool copySuccess, const Ptr<InventoryDeck>& copiedDeck,
                                   const std::string& newDeckName, UIPopupWindow& popupWindow) {
    // A reported success without a deck counts as a failure, so the dereference of copiedDeck
    // below is reached only when there is one.
    bool isCopied = copySuccess && copiedDeck;
    popupWindow.SetTitleText(
        Localized(isCopied ? "deckbuilder.ui.copyDeck.header" : "deckbuilder.ui.copyDeck.error.header"));
    popupWindow.SetConfirmButtonText(Localized("common.dialog.ok"));
    popupWindow.Show({.Object = &Object(), .ShowConfirmBtn = true});
    _resultMsg->SetKey(isCopied ? "deckbuilder.ui.copyDeck.success" : "deckbuilder.ui.copyDeck.error.body");
    _newDeckName->Object().SetActive(isCopied);
    _copiedDeckTile->Object().SetActive(isCopied);
    // After a failure the label and the tile keep their earlier contents, which is harmless to the
    // display because both were just hidden.
    if (!isCopied)
        return;
    _newDeckName->SetText(UIDeckUtils::GetUnparsedDeckName(newDeckName));
    _copiedDeckTile->SetData(*copiedDeck);
    _copiedDeckTile->SetDeckName(newDeckName);
    _copiedDeckTile->SetPressable(false);
}
