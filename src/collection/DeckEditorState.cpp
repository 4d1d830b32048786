/*
 * Brings the player into the deck editor, hands the wanted deck to its window, and decides where
 * to go when a deck is saved or cancelled. A request comes with the change of state and is taken
 * once the window is shown; for a player who is here already, Open passes it to the window
 * directly. The state is locked from Enabled until loading completes or the window turns out to be
 * missing. After that the window's events drive it: a deck of the current event leads back to the
 * events, another one stays with the window.
 */
#include "collection/DeckEditorState.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/builder/EventDeckEditorOverlay.h"
#include "collection/popups/CollectionDialogs.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "match/session/ChallengeFlow.h"
#include "menu/StateMachine.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/UnfinishedDecks.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

using namespace UIDeckUtils;

DESCRIBE(DeckEditorState) {}

static constexpr const char* EditingSubState = "DeckEditorState_DeckEditorActive";
static constexpr const char* OverlayName = "EventDeckEditorOverlay";

// The first reason that fits is told: a deck with too few cards hears nothing about its colours.
// Three or more colours besides neutral count as a reason only while triColorCount is 0.
static std::string WhyInvalid(const Ptr<InventoryDeck>& deck) {
    if (GetDeckPlayableCardCount(deck) < deck->MinimumRequiredCards())
        return Localized("deckbuilder.ui.saveDialogInvalidDeckMin.body", deck->MinimumRequiredCards());
    if (NonNeutralColorCount(*deck) >= 3 && deck->triColorCount == 0)
        return Localized("com.gorsefendigital.deck.core.MultipleDifferent3ColorCards");
    Log::Warning(
        Format("CollectionDeckBuilderWindow.OnDeckSavedFinished() deck:{0} is invalid, but couldn't find a reason why. "
               "Popup will be empty.",
               deck->id));
    return "";
}

ScreenLook DeckEditorState::Look() const {
    ScreenLook look = State::Look();
    // This compares with the same constant that HandleDeckEditorToggled sets, so both must go on
    // using it.
    if (SubState == EditingSubState) {
        look.Bars = MainMenuOverlayView::MainMenuOverlayStyle::CARDS_DECK_EDITOR;
        look.Navigation = MainMenuNavWin::WithoutBack(look.Navigation);
    }
    return look;
}

// --- The ways here ---

void DeckEditorState::Open(int64_t deckId) {
    Open(Make<DeckToOpen>(deckId));
}

void DeckEditorState::OpenNewDeck() {
    Open(Make<DeckToOpen>(0, true));
}

void DeckEditorState::Open(const Ptr<DeckToOpen>& deck) {
    auto screen = ::StateMachine::Current();
    auto here = screen && screen->IsCurrent() ? screen->GetComponent<DeckEditorState>() : nullptr;
    if (!here)
        return ::StateMachine::GoTo({"DeckEditorState", "", deck});
    const Ref<CollectionDeckBuilderWindow>& window = here->_collectionDeckBuilderWindow;
    // The request is dropped, not kept for later, while another change is under way or the window
    // has not loaded.
    if (!::StateMachine::IsWayFree() || !window)
        return;
    // The deck is set while the window is off, so that it is in place when the window comes up
    // again.
    window->Object().SetActive(false);
    window->SetDeckToOpen(*deck);
    window->Object().SetActive(true);
}

// Counts for one visit: the way back leads to the list of decks.
DeckToOpen DeckEditorState::TakeRequest() {
    // The local pointer keeps the record alive until it has been copied. No request, or a record
    // of another type, gives a default DeckToOpen.
    const Ptr<Record> request = std::exchange(Request, nullptr);
    const auto* deck = dynamic_cast<const DeckToOpen*>(request.Get());
    return deck ? *deck : DeckToOpen();
}

// --- Entering ---

void DeckEditorState::Enabled() {
    SetIsLocked(true);
    _loadingScreen.emplace(*this, LoadingScreenOptions{.IsImmediate = true});
    WinManager& windows = *WinManager::Instance();
    WinManager::WindowAnswer shown = windows.ShowWindow(
        "CollectionDeckBuilderWindow", Bound(this, &DeckEditorState::HandleWindowOnShow), {.FadeInOnly = true});
    // Without its window the state could never be left, because it stays locked until the window has loaded.
    windows.WhenMissing(shown, Bound(this, [this] {
                            if (!IsActiveAndEnabled())
                                return;
                            // The order matters: this takes the lock away, and only then can the
                            // change to the main menu happen.
                            HandleOnLoadingComplete();
                            HandleOnBack();
                        }));
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::DeckEditorState);
}

// The window is only hidden and its reference kept, whereas the overlay is destroyed and must be
// loaded again. Clearing the flag lets the next visit check the clipboard once more.
void DeckEditorState::Disabled() {
    _alreadyCheckedClipboardForEventDeck = false;
    _loadingScreen.reset();
    if (_collectionDeckBuilderWindow)
        _collectionDeckBuilderWindow->Object().SetActive(false);
    if (auto windows = WinManager::Instance())
        windows->DestroyWindow(OverlayName);
}

void DeckEditorState::HandleWindowOnShow(SceneObject& object) {
    // The player has left the state before the window was loaded.
    if (!IsActiveAndEnabled())
        return object.SetActive(false);
    // The handlers are added only when the window is first taken up. Adding them at each showing
    // would make one craft or one save run its handler several times.
    if (!_collectionDeckBuilderWindow) {
        _collectionDeckBuilderWindow = object.GetComponent<CollectionDeckBuilderWindow>();
        CollectionDeckBuilderWindow& window = *_collectionDeckBuilderWindow;
        // A challenge asks for a deck at once. The one that is open here is saved without a question.
        ChallengeFlow::Instance()->OnChoosing.Add(&window, [] { UnfinishedDecks::SaveChanges(); });
        window.OnDeckEditorToggled.Add(this, &DeckEditorState::HandleDeckEditorToggled);
        window.OnLoadingComplete.Add(this, &DeckEditorState::HandleOnLoadingComplete);
        window.OnCraftComplete.Add(this, [this] {
            _refreshRewardsOnExit = true;
            // The player may leave while the result is shown.
            if (!IsCurrent())
                ServicesManager::Instance()->RefreshService(ServiceEnum::Rewards);
            // A complete collection is no longer for sale.
            ServicesManager::Instance()->RefreshService(ServiceEnum::Shop);
        });
        window.OnDeckSaved.Add(this, &DeckEditorState::HandleOnDeckSaved);
        window.OnDeckEditCanceled.Add(
            this, [this](const Ptr<InventoryDeck>& deck) { StartRoutine(HandleOnDeckEditCanceled(deck)); });
        OnSubStateChanged("DeckEditorState_WindowReady");
    }
    const DeckToOpen deck = TakeRequest();
    _collectionDeckBuilderWindow->SetDeckToOpen(deck);
    Ptr<EventDescriptionStruct> event = CurrentEvent();
    // A builtDeckId of 0 means that the event has no deck yet. Without that test, a request for a
    // new deck, which has the id 0 as well, would match such an event and bring up the overlay.
    if (event && event->isRegistered && event->builtDeckId != 0 && event->builtDeckId == deck.Id)
        ShowEventOverlay();
}

void DeckEditorState::ShowEventOverlay() {
    auto show = [this](SceneObject& window) {
        // The player has left the editor before the window was loaded.
        if (!IsActiveAndEnabled())
            return WinManager::Instance()->DestroyWindow(OverlayName);
        auto overlay = window.GetComponent<EventDeckEditorOverlay>();
        // Set before Show, so that the handler is there whenever the overlay hides. It is
        // assigned, not added, so a repeated showing doesn't pile up handlers.
        overlay->OnHidden = Bound(this, &DeckEditorState::HandleOnEventDeckEditorOverlayHidden);
        overlay->Show();
    };
    WinManager::Instance()->ShowWindow(OverlayName, Bound(this, show));
}

void DeckEditorState::HandleOnEventDeckEditorOverlayHidden() {
    Ref<Inventory> inventory = ReadyInventory();
    // The flag is set only if the tests before it pass, because && stops at the first that fails.
    // A deck that isn't the event's therefore doesn't use up the one check of this visit.
    if (inventory && IsEventDeckRelevant(inventory->GetActiveDeck()) &&
        !std::exchange(_alreadyCheckedClipboardForEventDeck, true))
        _collectionDeckBuilderWindow->DoImportDeckCheck();
}

void DeckEditorState::HandleDeckEditorToggled(bool isEditing) {
    // The second name has always been spelt like this.
    if (IsActiveAndEnabled())
        OnSubStateChanged(isEditing ? EditingSubState : "DeckEditorState_DeckEditorInctive");
}

// Reached from the window's event and from the missing window in Enabled. Resetting a loading
// screen that is already gone does nothing.
void DeckEditorState::HandleOnLoadingComplete() {
    SetIsLocked(false);
    _loadingScreen.reset();
}

float DeckEditorState::GetRightPanelWidth() const {
    return _collectionDeckBuilderWindow ? _collectionDeckBuilderWindow->GetRightPanelWidth() : 0;
}

// --- When a deck is left ---

void DeckEditorState::HandleOnDeckSaved(const Ptr<InventoryDeck>& deck, bool isSaved) {
    // The inventory keeps the changes, and sends them again by itself.
    if (!isSaved) {
        CollectionDialogs::TellSaveFailed();
    } else if (!deck->isValid) {
        Notices::Tell("deckbuilder.ui.saveDeck.invalid.header", WhyInvalid(deck),
                      UIPopupWindow::GenericImageType::InvalidDeck);
    }
    // This also follows a failed or invalid save: the messages above don't keep the player in the
    // editor.
    if (IsEventDeckRelevant(deck))
        ReturnToEvents();
    else
        _collectionDeckBuilderWindow->HandleDeckSaveFinished();
}

// The deck is taken by value, because the routine goes on after its caller has returned and needs
// the id after the first wait.
Routine DeckEditorState::HandleOnDeckEditCanceled(Ptr<InventoryDeck> canceled) {
    const bool isOfEvent = IsEventDeckRelevant(canceled);
    // The request lives as long as the routine, so the loading screen covers both waits and the
    // change that follows them.
    const LoadingScreenRequest loading("Cancelling a deck", {.HasClearBg = !isOfEvent});
    Inventory& inventory = *ServicesManager::Instance()->Inventory;
    Answer<> refreshed;
    inventory.Refresh(refreshed);
    co_await loading.For(refreshed);
    if (isOfEvent) {
        ReturnToEvents();
        co_return;
    }
    // The deck is looked up again, since the refresh may have changed what the inventory holds.
    // Only a deck without cards and without an event is deleted: one that was begun and left empty
    // disappears, while one with saved cards stays.
    if (Ptr<InventoryDeck> deck = FindDeck(canceled->id); deck && deck->eventId == 0 && deck->cards.empty()) {
        Answer<bool> deleted;
        inventory.DeleteDeck(deck, deleted);
        co_await loading.For(deleted);
    }
    _collectionDeckBuilderWindow->DeactivateDeckBuilder();
}

void DeckEditorState::ReturnToEvents() {
    // This applies to the next change of state, so it has to come before ChangeState.
    StateMachine()->ClearPreviousStateOnNextStateChange();
    ChangeState("EventsState");
}

// --- Leaving ---

// While the window comes or goes, the player's wish to go back is dropped.
bool DeckEditorState::OnBack() {
    // Before the window is there, nothing is dropped here; it is the lock from Enabled that keeps
    // the player in the state.
    return IsExiting || (_collectionDeckBuilderWindow && !_collectionDeckBuilderWindow->Object().IsActive());
}

// The window is hidden in any case, but the exit waits for the rewards only if something was
// crafted. Without a craft it ends at once and shows no loading screen.
Routine DeckEditorState::ExitBehindBlack() {
    if (_collectionDeckBuilderWindow)
        _collectionDeckBuilderWindow->Object().SetActive(false);
    if (!_refreshRewardsOnExit)
        co_return;
    // The menu hands over what crafting has brought.
    const LoadingScreenRequest waiting(Name(), {.HasClearBg = true});
    Answer<> refreshed;
    ServicesManager::Instance()->RefreshService(ServiceEnum::Rewards, refreshed);
    co_await waiting.For(refreshed);
}
