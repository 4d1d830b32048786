// Making and melting cards, and choosing a card back.
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/cards/CardBacks.h"
#include "collection/grid/MainMenuCardCollection.h"
#include "collection/popups/CardInfoPopupController.h"
#include "collection/popups/CraftingResultWin.h"
#include "collection/popups/DeckDialogs.h"
#include "collection/popups/SmallPopups.h"
#include "collection/popups/SoulTrapExtrasPopupController.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

// Crafting and melting share these options, so both waits look alike.
static constexpr LoadingScreenOptions WhileGemsChange{.IsImmediate = true, .HasClearBg = true, .FgDelay = 0.25f};

void CollectionDeckBuilderWindow::ListenToPopups() {
    // The popups only announce a choice; the routines started here carry it out and wait for the
    // services. This window is the owner of each handler.
    _soulTrapExtrasPopupController->OnReadyToSoulTrapExtras.Add(
        this, [this](Crafting::SoulTrapPriority priority, int32_t gems) { StartRoutine(TrapExtras(priority, gems)); });
    _cardBackPopupController->OnCardBackSelected.Add(
        this, [this](const std::string& itemKey) { StartRoutine(SelectCardBack(itemKey)); });
}

// A popup that outlasts the window's stay finishes what was crafted in it by itself.
void CollectionDeckBuilderWindow::SetPresentsCrafting(bool isPresenting) {
    // There may be no card info popup, and then there is nothing to connect or to release.
    if (!_cardInfoPopupController)
        return;
    auto& onReady = _cardInfoPopupController->OnReadyToFinalizeCrafting;
    // Removing first keeps the handler single when presenting is switched on twice in a row. Two
    // handlers would start FinalizeCrafting twice for one craft. With isPresenting false this
    // removal is the whole effect.
    onReady.RemoveAll(this);
    if (isPresenting)
        onReady.Add(this, [this](int32_t cardId, bool isPremium, int32_t gems) {
            StartRoutine(FinalizeCrafting(cardId, isPremium, gems));
        });
}

Routine CollectionDeckBuilderWindow::FinalizeCrafting(int32_t cardId, bool isPremium, int32_t gemDelta) {
    Answer<> shown;
    // The result window comes first and the service is asked to finalize only after that window
    // has answered, so the order of the two waits matters.
    _craftingResultWin->Show(cardId, isPremium, gemDelta, shown);
    co_await shown;
    // Created only now, so that it does not lie over the result window. It lives to the end of the
    // routine and thus spans OnCraftComplete too.
    LoadingScreenRequest loading("Crafting", WhileGemsChange);
    Answer<bool> finalized;
    ServicesManager::Instance()->Crafting->FinalizeCrafting(finalized);
    co_await finalized;
    OnCraftComplete();
}

void CollectionDeckBuilderWindow::HandleSoulTrapPressed() {
    if (!Allowed(CanShowModals()))
        return;
    // Without an open deck there are no edits to save, so the question below is skipped.
    if (!IsDeckBuilderActive())
        return ShowSoulTrapPopup();
    // For an event deck the player only gets a message; the popup for melting is not reached from
    // here.
    if (UIDeckUtils::IsEventDeckRelevant(EditedDeck())) {
        return DeckDialogs::Tell("events.editDeck.soulTrapExtrasModal.title",
                                 Localized("events.editDeck.soulTrapExtrasModal.body"));
    }
    // Both buttons lead to the same popup: confirming saves the deck first and passes goOn along
    // as the next step, while the cancel button calls goOn directly and leaves the deck unsaved.
    std::function<void()> goOn = Bound(this, &CollectionDeckBuilderWindow::ShowSoulTrapPopup);
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("currency.overflowConfirm.title"),
                                           .TopBodyText = Localized("collection.deck.soulTrapSave"),
                                           .ConfirmBtnText = Localized("deckBuilder.tooltip.save"),
                                           .CancelBtnText = Localized("common.dialog.next"),
                                           .ShowCloseBtn = true,
                                           .ClickingBackgroundTriggersHide = true,
                                           .ConfirmCallback = Bound(this, [this, goOn] { SaveInPassing(goOn); }),
                                           .CancelCallback = goOn});
}

void CollectionDeckBuilderWindow::ShowSoulTrapPopup() {
    // This can run as a late callback of the dialog or of the save, when the window may already
    // have been put away.
    if (Object().IsActive())
        _soulTrapExtrasPopupController->Show(DeckDialogs::With(*_soulTrapExtrasPopupController));
}

Routine CollectionDeckBuilderWindow::TrapExtras(Crafting::SoulTrapPriority priority, int32_t gems) {
    Answer<> shown;
    // The amount shown is the one the popup handed over; the service is asked afterwards and its
    // own figure arrives in earned.
    _craftingResultWin->ShowForTrapExtras(gems, shown);
    co_await shown;
    LoadingScreenRequest loading("Melting spare cards", WhileGemsChange);
    Answer<uint32_t> earned;
    ServicesManager::Instance()->Crafting->SoulTrapExtras(priority, earned);
    co_await earned;
    // Zero gems is only logged. The collection is still brought up to date below, as after any
    // other answer.
    if (earned.Value() == 0)
        Log::Warning("CollectionDeckBuilderWindow Crafting.SoulTrapExtras() callback, numGemsEarned:0");
    OnCraftComplete();
}

void CollectionDeckBuilderWindow::HandleCardBackPressed(const std::string& itemKey) {
    if (Allowed(CanShowModals()))
        _cardBackPopupController->Show(itemKey, DeckDialogs::With(*_cardBackPopupController));
}

// The key is taken by value, because the routine goes on after the event that passed the reference
// has returned.
Routine CollectionDeckBuilderWindow::SelectCardBack(std::string itemKey) {
    LoadingScreenRequest loading("Choosing a card back", {.HasClearBg = true});
    Answer<HTTPUtils::BaseResult> answer;
    ServicesManager::Instance()->GenericInventory->SetSelected(CardBacks::CardBackCategoryName_, itemKey, answer);
    co_await answer;
    // On failure neither the popup nor the pane is touched, so both keep showing the earlier
    // selection.
    if (answer.Value().resultCode != ResultCode::Ok)
        co_return;
    _cardBackPopupController->UpdateSelectedUi(itemKey);
    CollectionPane->OnCardBackSelected();
}
