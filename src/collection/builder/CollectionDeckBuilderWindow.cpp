/*
 * Moves the collection screen between browsing the player's decks and editing the one deck that
 * DeckEdit holds open. Presses in the panes arrive as events, change the deck through Edit(), and
 * mostly end in UpdateActiveDeck, which redraws contents, while ShowPanes decides what is visible.
 * Both read the mode from DeckEdit, so a deck has to be opened or closed there before they are
 * called. Done and Cancel end in an event to the window's listener, which then closes the deck
 * through HandleDeckSaveFinished or DeactivateDeckBuilder.
 */
#include "collection/builder/CollectionDeckBuilderWindow.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardDragging.h"
#include "collection/grid/MainMenuCardCollection.h"
#include "collection/popups/CardBackPopupController.h"
#include "collection/popups/CollectionDialogs.h"
#include "collection/popups/CopyDeckPopupController.h"
#include "collection/popups/CraftingPopups.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "menu/hints/MenuHints.h"
#include "menu/overlay/CurrencyWidget.h"
#include "ui/PubSubHandlerLifecycleHandler.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/UIPopupWindow.h"

using namespace UIDeckUtils;
using Self = CollectionDeckBuilderWindow;

DESCRIBE(CollectionDeckBuilderWindow, CollectionPane, DeckPane, DeckCardsPane, DeckViewWin, _deckBuilderButtons,
         _roomForWayBack, DeckBuilderDoneButton, DeckBuilderCancelButton, ExportDeckButton, FinishDeckButtons,
         DeleteDeckToggle, CopyDeckToggle, ExportDeckToggle, _currencyWidget, _collectionMozCard, MozCardHeightPercent,
         DeckCardListTooltipWidth, _craftingPopups, _cardBackPopupController, _copyDeckPopupController);

void CollectionDeckBuilderWindow::Created() {
    DeckBuilderDoneButton->OnClick.Add(this, &Self::OnDeckBuilderDoneClicked);
    DeckBuilderCancelButton->OnClick.Add(this, &Self::OnDeckBuilderCancelClicked);
    ExportDeckButton->OnClick.Add(this, &Self::OnExportDeckClicked);
    // Nothing follows the filling here: the deck stays open and unsaved, whereas Done passes a
    // callback that saves.
    for (const Ref<Button>& button : FinishDeckButtons)
        button->OnClick.Add(this, [this] { TryFinishDeck([] {}); });
    // The order counts: HandleDeckTilePressed casts the chosen index to DeckChooser, so the
    // toggles have to be added in the order of its values.
    for (const Ref<Toggle>& toggle : {DeleteDeckToggle, CopyDeckToggle, ExportDeckToggle})
        _chooser.Add(toggle);
    _chooser.OnChosen.Add(this, &Self::HandleChooserChosen);
    // The large card appears while a press is still held, so it must not catch the pointer itself.
    _collectionMozCard->ToggleRootRaycastTarget(false);
    ListenToPanes();
    _craftingPopups->OnCraftComplete.Add(this, [this] { OnCraftComplete(); });
    _cardBackPopupController->OnCardBackSelected.Add(this, &Self::SelectCardBack);
    PubSubHandlerLifecycleHandler::GetOrCreateComponent(Object())->RegisterHandler(
        "inventory_refresh", Bound(this, &Self::HandleInventoryRefresh));
}

void CollectionDeckBuilderWindow::ListenToPanes() {
    CollectionPane->OnDeckCardPressed.Add(this, &Self::HandleCollectionDeckCardPressed);
    CollectionPane->OnDeckCardPressStopped.Add(this, [this] { _collectionMozCard->ToggleDisplay(false); });
    CollectionPane->OnCardHovered.Add(this, &Self::TryUpdateCardTypeSeenStatus);
    CollectionPane->OnCardBackPressed.Add(this, &Self::HandleCardBackPressed);
    CollectionPane->OnSoulTrapPressed.Add(this, &Self::HandleSoulTrapPressed);
    // The two drop targets mirror each other: a card dropped on the grid leaves the deck, one
    // dropped on the deck's rows joins it.
    CollectionPane->GetComponent<DraggableCardDropTarget>()->AddCardDroppedCallback(
        Bound(this, &Self::TryRemoveCardFromDeck));

    DeckPane->OnNewDeckPressed.Add(this, &Self::HandleNewDeckButtonPressed);
    DeckPane->OnDeckTilePressed.Add(this, &Self::HandleDeckTilePressed);

    DeckCardsPane->AddCardPressedCallback(Bound(this, &Self::HandleDeckRowPressed));
    DeckCardsPane->AddActiveDeckTilePressedCallback(Bound(this, &Self::HandleActiveDeckTilePressed));
    DeckCardsPane->GetComponent<DraggableCardDropTarget>()->AddCardDroppedCallback(
        Bound(this, &Self::TryAddCardToActiveDeck));

    // Name and art go straight into the edit without a redraw; the panes catch up in
    // OnDeckViewWinHidden.
    DeckViewWin->OnNameTyped.Add(this, [](const std::string& name) { Edit().SetName(name); });
    DeckViewWin->OnArtChosen.Add(this, [](int32_t artId) { Edit().SetArt(artId); });
    DeckViewWin->OnHidden.Add(this, &Self::OnDeckViewWinHidden);
    // Ignores whether the row is ghosted, so a press here removes the card even where
    // HandleDeckRowPressed would open the crafting popup.
    DeckViewWin->DeckCardsOverview->AddCardPressedCallback(
        [this](int32_t cardId, bool isPremium, bool) { TryRemoveCardFromDeck(cardId, isPremium); });
}

// --- Coming and going ---

void CollectionDeckBuilderWindow::EachFrame() {
    _currencyWidget->ShowOwnAmounts();
}

Routine CollectionDeckBuilderWindow::EnsureInventoryReadyInitUI() {
    // The panes become active after the window, and its owner has yet to listen.
    co_await NextFrame();
    co_await WaitUntil([] { return bool(ReadyInventory()); });
    // Puts away what an earlier showing may have left, so that the window starts from the same
    // state each time.
    DeckViewWin->Hide();
    if (!CollectionPane->IsReady())
        co_await CollectionPane->SetData();
    CollectionPane->SetToDefaultView();
    _chooser.Choose(ToggleChoice::None);

    // Takes the request and clears it, so that the next enabling without a call of SetDeckToOpen
    // starts with the list of decks.
    const DeckToOpen asked = std::exchange(_deckToOpen, DeckToOpen());
    Ptr<InventoryDeck> deck = FindDeck(asked.Id);
    if (deck && !deck->isLocked) {
        ActivateDeckBuilder(deck->id, false);
    } else {
        DeactivateDeckBuilder();
        // The tutorial starts unless a new deck is on its way. If one was asked for but there is
        // no room, the answer is false and the tutorial starts after all.
        if (!asked.IsNew || !HandleNewDeckButtonPressed())
            StartRoutine(OnOnboardingCollectionShown());
    }
    // CreateDeck may still be running here, as it was started and not awaited.
    OnLoadingComplete();
}

Routine CollectionDeckBuilderWindow::OnOnboardingCollectionShown() {
    Ref<::Transform> tile = DeckPane->GetFirstUnlockedDeckTileTrans();
    if (!tile) {
        Log::Warning("The collection has no unlocked deck that the tutorial could point at.");
        co_return;
    }
    // Waits until the tile stands still.
    for (Vector3 seen; tile->Position() != seen;) {
        // Positions of 5, 9 and 9 in successive frames end the loop at the third look, when the
        // place equals the one seen before.
        seen = tile->Position();
        co_await NextFrame();
    }
    MenuHints::Tell(MenuHints::OnCollectionShown, tile);
}

void CollectionDeckBuilderWindow::HandleInventoryRefresh() {
    // While the grid is not ready there is nothing to bring up to date; EnsureInventoryReadyInitUI
    // will fill it.
    if (!Object().IsActive() || !CollectionPane->IsReady() || !ReadyInventory())
        return;
    CollectionPane->OnCraftingSoulTrapExtrasUpdated();
    // The refresh may have changed what the player owns, so the open deck is counted again. If
    // that fails it is closed, which also redraws the panes, hence the early return.
    if (IsDeckBuilderActive() && !Edit().Recount()) {
        Log::Error(Format("Failed to GetCardTypesForDeck with deckId {0} after a refresh", Edit().DeckId()));
        return DeactivateDeckBuilder();
    }
    UpdateActiveDeck();
}

// --- Modes ---

void CollectionDeckBuilderWindow::ActivateDeckBuilder(int64_t deckId, bool isNewDeck) {
    if (!ReadyInventory())
        return;
    // Otherwise delete, copy or export would still be armed when the player comes back to the
    // list.
    _chooser.Choose(ToggleChoice::None);
    // Has to succeed before ShowPanes, which would otherwise lay out the list of decks. On failure
    // the panes stay as they were.
    if (!Edit().Open(deckId))
        return Log::Error(Format("Failed to activeate deck builder with deckId {0}", deckId));
    ShowPanes();
    UpdateActiveDeck();
    if (!IsEventDeckRelevant(Edit().Deck()))
        MenuHints::Tell(isNewDeck ? MenuHints::OnDeckEditorNewDeck : MenuHints::OnDeckEditorActivated);
    OnDeckEditorToggled(true);
}

// Also serves as the way to the list when no deck is open, as at the first showing; listeners then
// hear false without a true before it.
void CollectionDeckBuilderWindow::DeactivateDeckBuilder() {
    Edit().Close();
    DeckViewWin->Hide();
    DeckViewWin->ResetDeckId();
    ShowPanes();
    UpdateActiveDeck();
    OnDeckEditorToggled(false);
}

// Knows three layouts: grid and deck list while browsing, grid and rows while editing, and the
// deck view without either while that is shown. Call it after each change of the mode or of the
// deck view.
void CollectionDeckBuilderWindow::ShowPanes() {
    bool isEditing = IsDeckBuilderActive();
    CollectionPane->ToggleVisibility(!DeckViewWin->IsShown());
    CollectionPane->SetCardBackToggleVisibility(!isEditing);
    _deckBuilderButtons->SetActive(isEditing);
    DeckBuilderCancelButton->Object().SetActive(isEditing);
    _roomForWayBack->SetActive(!isEditing);
    // The card under the finger may be hidden by the change, so its large copy goes as well.
    _collectionMozCard->ToggleDisplay(false);
    if (isEditing)
        DeckPane->Hide();
    else
        DeckPane->Show();
    if (isEditing && !DeckViewWin->IsShown())
        DeckCardsPane->Show(DeckCardListTooltipWidth);
    else
        DeckCardsPane->Hide();
    // Has to be a button that the current layout shows, since the other one has just been hidden.
    Ref<Button> selectedFirst = isEditing ? DeckBuilderDoneButton : DeckPane->NewDeckButton();
    GetComponent<QuorrinWindow>()->UpdateDefaultSelectable(&selectedFirst->Object());
}

// Redraws contents but leaves visibility to ShowPanes. Without an open deck the list of decks is
// filled instead of the rows.
void CollectionDeckBuilderWindow::UpdateActiveDeck(bool playNewCardFx) {
    if (!ReadyInventory())
        return;
    Ptr<InventoryDeck> deck = Edit().Deck();
    CollectionPane->RefreshDeckCardContexts(Edit().DeckId());
    for (const Ref<Button>& button : FinishDeckButtons)
        button->Object().SetActive(Edit().AllowFinishDeck());
    if (deck)
        ShowRows(deck, playNewCardFx);
    else
        DeckPane->SetData();
}

void CollectionDeckBuilderWindow::ShowRows(const Ptr<InventoryDeck>& deck, bool playNewCardFx) {
    // The deck view covers the rows, so it is refreshed in their place, without the effect for new
    // cards.
    if (DeckViewWin->IsShown())
        return DeckViewWin->Show(deck, DeckCardListTooltipWidth);
    DeckCardsPane->SetData(deck, deck->MinimumRequiredCards(),
                           {.AllowCardDrag = true,
                            .AllowCardPress = true,
                            .PlayNewCardFx = playNewCardFx,
                            .IgnoreGhosting = AllowDeckUnownedCards(deck)});
}

void CollectionDeckBuilderWindow::HandleActiveDeckTilePressed() {
    if (!IsDeckBuilderActive())
        return Log::Error("Active deck tile should only visable/clickable while the deck builder is active.");
    if (Ptr<InventoryDeck> deck = Edit().Deck()) {
        Edit().BeginNaming();
        DeckViewWin->Show(deck, DeckCardListTooltipWidth);
        // Comes after Show, because the grid and the rows are hidden by asking whether the deck
        // view is shown.
        ShowPanes();
    }
}

void CollectionDeckBuilderWindow::OnDeckViewWinHidden() {
    // The rows were not refreshed while the deck view was shown, so they need their contents as
    // well as their place.
    ShowPanes();
    UpdateActiveDeck();
}

// --- Leaving a deck ---

void CollectionDeckBuilderWindow::OnDeckBuilderDoneClicked() {
    if (!ReadyInventory())
        return;
    Ptr<InventoryDeck> deck = Edit().Deck();
    if (!deck) {
        Log::Error(Format("CollectionDeckBuilderWindow.OnDeckBuilderDoneClicked() got a null deck form _editDeckId:{0}",
                          Edit().DeckId()));
        return DeactivateDeckBuilder();
    }
    // An empty deck is offered for deletion instead of being saved, but an event's deck is saved
    // even when empty. Ghosted cards count, so a deck of nothing else is not empty.
    if (deck->TotalCardsWithGhosted() == 0 && deck->eventId == 0)
        return ShowDeckDeletePopup(deck);
    std::function<void()> save = Bound(this, [this] { StartRoutine(SaveAndClose()); });
    if (!Edit().AllowFinishDeck())
        return save();
    // Declining saves the deck as it is. Confirming saves after a successful filling; if that
    // fails, the deck stays open and unsaved.
    Notices::Offer({.TitleText = Localized("deckbuilder.finishdeckprompt.header"),
                    .BodyText = Localized("deckbuilder.finishdeckprompt.body"),
                    .ImageType = UIPopupWindow::GenericImageType::FinishDeck,
                    .ConfirmCallback = Bound(this, [this, save] { TryFinishDeck(save); }),
                    .CancelCallback = save});
}

void CollectionDeckBuilderWindow::OnDeckBuilderCancelClicked() {
    if (!ReadyInventory())
        return;
    MenuHints::Tell(MenuHints::OnDeckEditorCancelled);
    Ptr<InventoryDeck> deck = Edit().Deck();
    if (!deck) {
        Log::Error(
            Format("CollectionDeckBuilderWindow.OnDeckBuilderCancelClicked() got a null deck form _editDeckId:{0}",
                   Edit().DeckId()));
        return DeactivateDeckBuilder();
    }
    Edit().GiveUp();
    OnDeckEditCanceled(deck);
}

Routine CollectionDeckBuilderWindow::SaveAndClose() {
    Ptr<InventoryDeck> deck = Edit().Deck();
    if (!deck)
        co_return;
    Answer<bool> saved;
    DeckViewWin->Hide();
    {
        // The block ends the loading screen before the listeners hear of the result.
        LoadingScreenRequest loading("Saving a deck");
        Edit().SaveInPassing(saved);
        co_await loading.For(saved);
    }
    // Without an answer no event is raised, and the deck stays open.
    if (!saved.IsGiven())
        co_return;
    if (saved.Value())
        AudioPlaybackManager::PlayGenericEvent("Db_decksaved");
    // A fetch may have replaced the record of the deck meanwhile.
    if (Ptr<InventoryDeck> now = Edit().Deck())
        deck = now;
    OnDeckSaved(deck, saved.Value());
}

void CollectionDeckBuilderWindow::HandleDeckSaveFinished() {
    DeactivateDeckBuilder();
    MenuHints::Tell(MenuHints::OnDeckEditorFinished);
}

// The callback runs after a failed save too, so it must not take the deck for saved.
void CollectionDeckBuilderWindow::SaveInPassing(std::function<void()> onAnswered) {
    Edit().SaveInPassing(Bound(this, [onAnswered](bool isSaved) {
        onAnswered();
        // In front of what the player goes on to.
        if (!isSaved)
            CollectionDialogs::TellSaveFailed();
    }));
}
