#pragma once

#include "collection/builder/DeckEdit.h"
#include "collection/builder/DeckFinisher.h"
#include "collection/decks/DeckViewWin.h"
#include "collection/decks/MainMenuDeckCollection.h"
#include "collection/grid/ToggleChoice.h"

class CardBackPopupController;
class CopyDeckPopupController;
class CraftingPopups;
class CurrencyWidget;
class MainMenuCardCollection;

// What the collection shows first. A deck that is locked stays shut.
struct DeckToOpen : Record {
    explicit DeckToOpen(int64_t id = 0, bool isNew = false) : Id(id), IsNew(isNew) {}
    int64_t Id;
    bool IsNew;
};

// The collection, and beside it either the player's decks or the one that is open. `DeckEdit` has that deck; this
// decides what a press asks of it, shows the refusals and keeps the panes in step.
class CollectionDeckBuilderWindow : public Component {
    DESCRIBED(CollectionDeckBuilderWindow, Component)

public:
    // Whether a deck is open now.
    Event<bool> OnDeckEditorToggled;
    // Tells whether the deck was saved. After these two it stays open until the listener closes it.
    Event<const Ptr<InventoryDeck>&, bool> OnDeckSaved;
    Event<const Ptr<InventoryDeck>&> OnDeckEditCanceled;
    // Raised each time that the window is enabled, once everything is in place.
    Event<> OnLoadingComplete;
    Event<> OnCraftComplete;

    // To be called no later than in the frame in which the window is enabled.
    void SetDeckToOpen(const DeckToOpen& deck) { _deckToOpen = deck; }
    void UpdateActiveDeck(bool playNewCardFx = false);
    void DeactivateDeckBuilder();
    // Closes the deck that has been saved.
    void HandleDeckSaveFinished();
    // Saves the deck, which stays open, and goes on after the answer. A failure is told to the player.
    void SaveInPassing(std::function<void()> onAnswered);
    // Offers to fill the open deck, if it is empty, from a code on the clipboard.
    void DoImportDeckCheck();
    float GetRightPanelWidth() const { return Rectangle::Of(*DeckCardsPane).Width(); }

private:
    // --- Modes and saving: CollectionDeckBuilderWindow.cpp ---

    void Created() override;
    void Enabled() override { StartRoutine(EnsureInventoryReadyInitUI()); }
    void Disabled() override { Edit().Close(); }
    void EachFrame() override;
    void ListenToPanes();
    Routine EnsureInventoryReadyInitUI();
    Routine OnOnboardingCollectionShown();
    void HandleInventoryRefresh();

    static DeckEdit& Edit() { return DeckEdit::Current(); }
    static bool IsDeckBuilderActive() { return Edit().IsOpen(); }
    void ActivateDeckBuilder(int64_t deckId, bool isNewDeck);
    void ShowPanes();
    void ShowRows(const Ptr<InventoryDeck>& deck, bool playNewCardFx);
    void HandleActiveDeckTilePressed();
    void OnDeckViewWinHidden();

    void OnDeckBuilderDoneClicked();
    void OnDeckBuilderCancelClicked();
    Routine SaveAndClose();

    // --- Single cards: CollectionDeckBuilderWindowEditing.cpp ---

    bool CanShowModals() const;
    // Answers `isAllowed`, with the sound of a refusal when it is false.
    static bool Allowed(bool isAllowed);
    void HandleCollectionDeckCardPressed(int32_t compositeCardId, int32_t componentCardId, bool isPremium,
                                         bool isRightClick);
    void AddPressedCard(int32_t cardId, bool isPremium);
    void HandleDeckRowPressed(int32_t cardId, bool isPremium, bool isGhosted);
    void TryAddCardToActiveDeck(int32_t cardId, bool isPremium);
    void TellTutorialOfAddition(const InventoryCardType& cardType, int32_t countBefore);
    void TellTutorialOfFullDeck();
    void TryRemoveCardFromDeck(int32_t cardId, bool isPremium);
    void RemoveCardFromDeck(int32_t cardId, bool isPremium);
    void ShowMozCard(int32_t compositeCardId, int32_t componentCardId, bool isPremium);
    void TryUpdateCardTypeSeenStatus(int32_t cardId, bool isPremium);

    // --- Whole decks: CollectionDeckBuilderWindowDecks.cpp ---

    void TryFinishDeck(std::function<void()> onSuccessCallback);
    Routine FinishDeck(DeckFinisher::Colors colors, std::function<void()> onSuccessCallback);
    // False, after telling so, when the player has no room for another deck.
    bool HandleNewDeckButtonPressed();
    Routine CreateDeck();
    void ImportDeck();
    void HandleChooserChosen();
    void HandleDeckTilePressed(int64_t deckId);
    void OnExportDeckClicked();
    Routine CopyDeck(Ptr<InventoryDeck> deck);
    void ShowDeckDeletePopup(const Ptr<InventoryDeck>& deck);
    Routine DeleteDeck(int64_t deckId);

    // --- Gems and card backs: CollectionDeckBuilderWindowPossessions.cpp ---

    void HandleSoulTrapPressed();
    void ShowSoulTrapPopup();
    void HandleCardBackPressed(const std::string& itemKey);
    void SelectCardBack(const std::string& itemKey);

    Ref<MainMenuCardCollection> CollectionPane;
    Ref<MainMenuDeckCollection> DeckPane;
    Ref<DeckCardsOverview> DeckCardsPane;
    Ref<::DeckViewWin> DeckViewWin;
    // Done and Export, but not Cancel.
    Ref<SceneObject> _deckBuilderButtons;
    // Keeps the tabs clear of the menu's back button, which is gone while a deck is open.
    Ref<SceneObject> _roomForWayBack;
    Ref<Button> DeckBuilderDoneButton;
    Ref<Button> DeckBuilderCancelButton;
    Ref<Button> ExportDeckButton;
    std::vector<Ref<Button>> FinishDeckButtons;
    Ref<Toggle> DeleteDeckToggle;
    Ref<Toggle> CopyDeckToggle;
    Ref<Toggle> ExportDeckToggle;
    Ref<CurrencyWidget> _currencyWidget;
    // The large copy of a card that a finger holds, and its height as a part of the window's.
    Ref<DeckCard> _collectionMozCard;
    float MozCardHeightPercent = 0.75f;
    float DeckCardListTooltipWidth = 265;
    Ref<CraftingPopups> _craftingPopups;
    Ref<CardBackPopupController> _cardBackPopupController;
    Ref<CopyDeckPopupController> _copyDeckPopupController;

    DeckToOpen _deckToOpen;
    // Its indices are those of DeckChooser.
    ToggleChoice _chooser;
};
