// Melting spare cards, and choosing a card back.
#include "collection/UIDeckUtils.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/cards/CardBacks.h"
#include "collection/grid/MainMenuCardCollection.h"
#include "collection/popups/CardBackPopupController.h"
#include "collection/popups/CraftingPopups.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

void CollectionDeckBuilderWindow::HandleSoulTrapPressed() {
    if (!Allowed(CanShowModals()))
        return;
    if (!IsDeckBuilderActive())
        return ShowSoulTrapPopup();
    if (UIDeckUtils::IsEventDeckRelevant(Edit().Deck())) {
        return Notices::Tell("events.editDeck.soulTrapExtrasModal.title",
                             Localized("events.editDeck.soulTrapExtrasModal.body"));
    }
    std::function<void()> goOn = Bound(this, &CollectionDeckBuilderWindow::ShowSoulTrapPopup);
    Notices::Offer({.TitleText = Localized("currency.overflowConfirm.title"),
                    .TopBodyText = Localized("collection.deck.soulTrapSave"),
                    .ConfirmBtnText = Localized("deckBuilder.tooltip.save"),
                    .CancelBtnText = Localized("common.dialog.next"),
                    .ConfirmCallback = Bound(this, [this, goOn] { SaveInPassing(goOn); }),
                    .CancelCallback = goOn});
}

void CollectionDeckBuilderWindow::ShowSoulTrapPopup() {
    if (Object().IsActive())
        _craftingPopups->ShowSpareCards();
}

void CollectionDeckBuilderWindow::HandleCardBackPressed(const std::string& itemKey) {
    if (Allowed(CanShowModals()))
        _cardBackPopupController->Show(itemKey, *WinManager::Instance()->Popup());
}

Routine CollectionDeckBuilderWindow::SelectCardBack(std::string itemKey) {
    LoadingScreenRequest loading("Choosing a card back", {.HasClearBg = true});
    Answer<HTTPUtils::BaseResult> answer;
    ServicesManager::Instance()->GenericInventory->SetSelected(CardBacks::CardBackCategoryName_, itemKey, answer);
    co_await loading.For(answer);
    if (!answer.IsGiven() || answer.Value().resultCode != ResultCode::Ok)
        co_return;
    _cardBackPopupController->UpdateSelectedUi(itemKey);
    CollectionPane->OnCardBackSelected();
}
