// Melting spare cards, and choosing a card back.
#include "collection/UIDeckUtils.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/cards/CardBacks.h"
#include "collection/grid/MainMenuCardCollection.h"
#include "collection/popups/CardBackPopupController.h"
#include "collection/popups/CraftingPopups.h"
#include "engine/Bound.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

// Outside the deck builder the popup opens at once. While a deck is being edited, an event deck
// gets only a notice and the popup stays closed; for other decks the player is first asked whether
// to save.
void CollectionDeckBuilderWindow::HandleSoulTrapPressed() {
    if (!Allowed(CanShowModals()))
        return;
    if (!IsDeckBuilderActive())
        return ShowSoulTrapPopup();
    if (UIDeckUtils::IsEventDeckRelevant(Edit().Deck())) {
        return Notices::Tell("events.editDeck.soulTrapExtrasModal.title",
                             Localized("events.editDeck.soulTrapExtrasModal.body"));
    }
    // Both buttons lead to the popup through this one callback. The cancel button is labelled as
    // "next": it goes on without saving, while confirm hands the callback to the save.
    std::function<void()> goOn = Bound(this, &CollectionDeckBuilderWindow::ShowSoulTrapPopup);
    Notices::Offer({.TitleText = Localized("currency.overflowConfirm.title"),
                    .TopBodyText = Localized("collection.deck.soulTrapSave"),
                    .ConfirmBtnText = Localized("deckBuilder.tooltip.save"),
                    .CancelBtnText = Localized("common.dialog.next"),
                    .ConfirmCallback = Bound(this, [this, goOn] { SaveInPassing(goOn); }),
                    .CancelCallback = goOn});
}

void CollectionDeckBuilderWindow::ShowSoulTrapPopup() {
    // This can run long after the press, once a dialog or a save has called back, so the window
    // may have been hidden meanwhile.
    if (Object().IsActive())
        _craftingPopups->ShowSpareCards();
}

void CollectionDeckBuilderWindow::HandleCardBackPressed(const std::string& itemKey) {
    if (Allowed(CanShowModals()))
        _cardBackPopupController->Show(itemKey, *WinManager::Instance()->Popup());
}

void CollectionDeckBuilderWindow::SelectCardBack(const std::string& itemKey) {
    // Runs when the service has answered. On any result but Ok the popup and the pane are left as
    // they are.
    auto show = [this](const HTTPUtils::BaseResult& answer) {
        if (answer.resultCode != ResultCode::Ok)
            return;
        // The player may look at another one by then.
        _cardBackPopupController->UpdateSelectedUi(_cardBackPopupController->CardBackItemKey());
        CollectionPane->OnCardBackSelected();
    };
    ServicesManager::Instance()->GenericInventory->SetSelected(CardBacks::CardBackCategoryName_, itemKey,
                                                               Bound(this, show));
}
