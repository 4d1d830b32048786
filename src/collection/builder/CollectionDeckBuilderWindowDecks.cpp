// Finishing, making, importing, exporting, copying and deleting decks.
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/builder/CollectionDeckBuilderWindow.h"
#include "collection/decks/DeckLooks.h"
#include "collection/popups/CopyDeckPopupController.h"
#include "engine/Answer.h"
#include "engine/Bound.h"
#include "menu/hints/MenuHints.h"
#include "menu/hints/NewPlayer.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/WinManager.h"

using namespace UIDeckUtils;

// True, after telling so, when the player has no room for another deck.
static bool RefusesAnotherDeck() {
    // Needs a ready inventory. One caller checks for it, the other has just found a deck in it.
    const Inventory::InventoryDesc& inventory = *ReadyInventory()->InventoryDescription();
    if (GetNonEventDeckCount() < inventory.deckLimit)
        return false;
    // Locked decks are in the limit, but the player doesn't have them yet.
    const auto locked = std::ranges::count_if(inventory.decks, &InventoryDeck::isLocked);
    // With a limit of 10 and 3 locked decks the message names 7, the number the player can account
    // for.
    Notices::Insist("collection.fulldeckslots.title",
                    Localized("collection.fulldeckslots.message", inventory.deckLimit - locked));
    return true;
}

static void ExportDeck(const InventoryDeck& deck) {
    if (ReadyInventory()->ExportDeckToClipboard(deck)) {
        Notices::Insist("deck.import.hover.export", Localized("deck.export.confirmation.text"));
    } else {
        Notices::Insist("deck.import.title.error.export.failed",
                        Localized("deck.import.text.error.failed.to.read.clipboard"));
    }
}

// The text names the deck's last attribute. Empty for a deck that has only neutral cards.
static std::string NotEnoughCards(const InventoryDeck& deck) {
    std::vector<ColorSubType> colors = ColorsOf(deck);
    // Neutral could otherwise stand last and be named, though it is no attribute that the player
    // lacks cards of.
    std::erase(colors, ColorSubType::Neutral);
    return colors.empty() ? "" : Localized(Format("cards.colorFilter.tooltip.{0}.notEnoughCards", colors.back()));
}

// --- Finishing ---

void CollectionDeckBuilderWindow::TryFinishDeck(std::function<void()> onSuccessCallback) {
    Ptr<InventoryDeck> deck = Edit().Deck();
    // A deck that has reached its minimum is left alone: with a minimum of 50, one of 50 is not
    // filled further. The callback is not run then.
    if (!deck || GetDeckPlayableCardCount(deck) >= deck->MinimumRequiredCards())
        return;
    // Worked out once and used for both the check and the filling, so that the check holds for the
    // attributes the deck is really built with.
    DeckFinisher::Colors colors = DeckFinisher::ColorsToBuildWith(*deck);
    if (DeckFinisher::CanFinish(deck, colors)) {
        StartRoutine(FinishDeck(std::move(colors), std::move(onSuccessCallback)));
        return;
    }
    Notices::Tell("deckbuilder.finishdeckfail.header", NotEnoughCards(*deck));
}

Routine CollectionDeckBuilderWindow::FinishDeck(DeckFinisher::Colors colors, std::function<void()> onSuccessCallback) {
    LoadingScreenRequest loading("Finishing a deck");
    // Redraws at counts such as 3, 6 and 9 but not at 10; UpdateActiveDeck below shows the rest.
    auto showEveryThird = [this](int32_t count) {
        if (count % 3 == 0)
            ShowRows(Edit().Deck(), false);
    };
    Answer<bool> isComplete;
    // Gets a function instead of the deck, because a fetch during the wait may replace the record.
    // For the same reason the deck is looked up again afterwards.
    co_await DeckFinisher::FinishDeck([] { return Edit().Deck(); }, colors, showEveryThird, isComplete);
    Ptr<InventoryDeck> deck = Edit().Deck();
    // Runs after an incomplete filling as well, so that the rows show whatever the deck holds by
    // then.
    UpdateActiveDeck();
    if (!deck || !isComplete.Value())
        co_return;
    if (!IsEventDeckRelevant(deck))
        TellTutorialOfFullDeck();
    // Reached after a complete filling alone, so Done does not save a deck that was only partly
    // filled.
    onSuccessCallback();
}

// --- New decks ---

bool CollectionDeckBuilderWindow::HandleNewDeckButtonPressed() {
    // The order matters, as RefusesAnotherDeck reads the inventory without checking it.
    if (!ReadyInventory() || RefusesAnotherDeck())
        return false;
    StartRoutine(CreateDeck());
    // Says that the making has begun, not that it worked; CreateDeck reports a failure itself.
    return true;
}

Routine CollectionDeckBuilderWindow::CreateDeck() {
    LoadingScreenRequest loading("Making a deck", {.HasClearBg = true});
    Answer<bool, int64_t> created;
    ReadyInventory()->CreateDeck("deck.defaultName", created);
    co_await loading.For(created);
    if (!created.IsGiven())
        co_return;
    // A refusal and a new deck that can't be found in the inventory end in the same message.
    Ptr<InventoryDeck> deck = created.Value() ? FindDeck(created.Value<1>()) : nullptr;
    if (!deck) {
        Notices::TellOfFailure(
            {.TitleText = Localized("error.generic.title"), .TopBodyText = Localized("collection.deck.createError")});
        co_return;
    }
    // Zero stands for no art. The default is set before the deck is opened, so that the panes can
    // show it at once.
    if (deck->artTypeHash == 0)
        ReadyInventory()->SetArtTypeHash(deck->id, GetDefaultDeckArtHashForUserDeck());
    ActivateDeckBuilder(deck->id, true);
    // Has to follow the opening, because the check and the import both work on the open deck.
    DoImportDeckCheck();
}

void CollectionDeckBuilderWindow::DoImportDeckCheck() {
    Ptr<InventoryDeck> deck = Edit().Deck();
    bool isEventDeck = IsEventDeckRelevant(deck);
    bool hasLearned = NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete() &&
                      NewPlayer::CheckProgress_IsDeckBuilderAdvancedComplete();
    // The clipboard is asked last, and not at all for a player who is still learning, unless the
    // deck belongs to an event.
    if (!deck || !(isEventDeck || hasLearned) || !ReadyInventory()->CheckForDeckInClipboard())
        return;
    Notices::Offer({.TitleText = Localized("deck.import.modal.title"),
                    .TopBodyText = Localized("deck.import.modal.text"),
                    .BodyText = isEventDeck ? Localized("deck.import.modal.text.event") : "",
                    .ConfirmCallback = Bound(this, &CollectionDeckBuilderWindow::ImportDeck)});
}

void CollectionDeckBuilderWindow::ImportDeck() {
    if (!Edit().ImportFromClipboard())
        return Notices::Insist({.TitleText = Localized("deck.import.title.error.import.failed"),
                                .TopBodyText = Localized("deck.import.error.text")});
    UpdateActiveDeck();
    // An imported deck is saved at once and stays open. An event's deck waits until the player
    // presses Done.
    if (!IsEventDeckRelevant(Edit().Deck()))
        SaveInPassing([] {});
}

// --- Choosing a deck for something ---

void CollectionDeckBuilderWindow::HandleChooserChosen() {
    bool isOn = _chooser.Chosen() != ToggleChoice::None;
    // Testing isOn first lets the player switch a choice off without a refusal or its sound.
    if (isOn && !Allowed(NewPlayer::CheckProgress_IsDeckBuilderNoviceComplete()))
        return _chooser.Choose(ToggleChoice::None);
    DeckPane->SetChooser(DeckChooser(_chooser.Chosen()));
}

void CollectionDeckBuilderWindow::HandleDeckTilePressed(int64_t deckId) {
    Ptr<InventoryDeck> deck = FindDeck(deckId);
    if (!deck)
        return;
    switch (DeckChooser(_chooser.Chosen())) {
        case DeckChooser::None:
            // Returns because ActivateDeckBuilder clears the choice itself.
            return ActivateDeckBuilder(deckId, false);
        case DeckChooser::Delete:
            // Keeps the toggle on while the question is open; the popup clears it when it hides.
            return ShowDeckDeletePopup(deck);
        case DeckChooser::Copy:
            // The choice is cleared below whether the copying starts or is refused, and without
            // waiting for its result.
            if (!RefusesAnotherDeck())
                StartRoutine(CopyDeck(deck));
            break;
        case DeckChooser::Export:
            ExportDeck(*deck);
            break;
    }
    _chooser.Choose(ToggleChoice::None);
}

void CollectionDeckBuilderWindow::OnExportDeckClicked() {
    if (!IsDeckBuilderActive())
        return Log::Error("ExportDeckButton should only be available when the deck builder is active!");
    if (!Allowed(!MenuHints::HasAnyVisibleDoinkers()))
        return;
    if (Ptr<InventoryDeck> deck = Edit().Deck())
        ExportDeck(*deck);
    else
        Log::Error(Format("OnExportDeckClicked() got null deck from id:{0}", Edit().DeckId()));
}

// Takes the pointer by value, so that the record outlives the wait even if a fetch replaces it in
// the inventory.
Routine CollectionDeckBuilderWindow::CopyDeck(Ptr<InventoryDeck> deck) {
    LoadingScreenRequest loading("Copying a deck", {.HasClearBg = true});
    std::vector<std::string> names;
    // Collects the names of all decks, event and locked ones included, so that the copy's name
    // differs from each.
    for (const Ptr<InventoryDeck>& other : ReadyInventory()->InventoryDescription()->decks)
        names.push_back(other->DisplayName());
    std::string name = GenerateUniqueDeckName(deck->DisplayName(), names);
    Answer<bool> copied;
    ReadyInventory()->CopyDeck(deck, name, copied);
    co_await loading.For(copied);
    if (!copied.IsGiven())
        co_return;
    // Shows a failure as well as a success; only a missing answer shows nothing.
    _copyDeckPopupController->Show(copied.Value(), deck, name, *WinManager::Instance()->Popup());
}

void CollectionDeckBuilderWindow::ShowDeckDeletePopup(const Ptr<InventoryDeck>& deck) {
    // Keeps the id and not the record, which may be replaced while the question is open.
    // DeleteDeck looks the deck up again.
    auto confirm = [this, id = deck->id] {
        StartRoutine(DeleteDeck(id));
        MenuHints::Tell(MenuHints::OnDeckEditorCancelled);
    };
    Notices::Ask({.TitleText = Localized("deckbuilder.ui.deleteDeck.header"),
                  .BodyText = Localized("deckbuilder.ui.deleteDeck.body", GetUnparsedDeckName(deck->DisplayName())),
                  .ImageType = UIPopupWindow::GenericImageType::DeleteDeck,
                  .AwaitsStillHands = true,
                  .AwaitsLonger = deck->TotalCardsWithGhosted() > 0,
                  .ConfirmCallback = Bound(this, confirm),
                  .HideCallback = Bound(this, [this] { _chooser.Choose(ToggleChoice::None); })});
}

Routine CollectionDeckBuilderWindow::DeleteDeck(int64_t deckId) {
    // The deck may be gone by the time the player confirms; then there is nothing to do or to
    // tell.
    Ptr<InventoryDeck> deck = FindDeck(deckId);
    if (!deck)
        co_return;
    LoadingScreenRequest loading("Deleting a deck", {.HasClearBg = true});
    Answer<bool> deleted;
    ReadyInventory()->DeleteDeck(deck, deleted);
    co_await loading.For(deleted);
    if (deleted.IsGiven() && !deleted.Value())
        Notices::TellOfFailure(
            {.TitleText = Localized("error.generic.title"), .TopBodyText = Localized("collection.deck.deleteError")});
    // Sounds after a failure, too.
    AudioPlaybackManager::PlayGenericEvent("Db_deletedeck");
    // Also runs when the deletion began in the list, where it closes nothing but redraws the
    // decks.
    DeactivateDeckBuilder();
}
