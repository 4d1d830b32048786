#pragma once

#include "collection/decks/DeckViewWin.h"
#include "collection/decks/MainMenuDeckCollection.h"
#include "collection/grid/ToggleChoice.h"
#include "services/features/collection/Crafting.h"
#include "ui/windows/UiInputController.h"

class CardBackPopupController;
class CardInfoPopupController;
class CopyDeckPopupController;
class CraftingResultWin;
class CurrencyWidget;
class MainMenuCardCollection;
class SoulTrapExtrasPopupController;

// The collection, and beside it either the player's decks or the one that is open. The inventory has the rules and
// keeps the edits; this decides when to ask it, shows its refusals and keeps the panes in step.
class CollectionDeckBuilderWindow : public Component, public UiInputController::EscHandler {
    DESCRIBED(CollectionDeckBuilderWindow, Component)

public:
    // Whether a deck is open now.
    Event<bool> OnDeckEditorToggled;
    // With whether that succeeded. After these two the deck stays open until the listener closes it.
    Event<const Ptr<InventoryDeck>&, bool> OnDeckSaved;
    Event<const Ptr<InventoryDeck>&> OnDeckEditCanceled;
    // After each enabling, when all is in place.
    Event<> OnLoadingComplete;
    Event<> OnCraftComplete;

    void UpdateActiveDeck(bool playNewCardFx = false);
    void DeactivateDeckBuilder();
    void HandleDeckSaveFinished(bool isSaved);
    // Stays in the deck; a failure is told to the player.
    void SaveInPassing(std::function<void()> onSaved);
    // Offers to fill the open deck, if it is empty, from a code on the clipboard.
    void DoImportDeckCheck();
    float GetRightPanelWidth() const;

    bool HandleEscape() override;

private:
    // --- Modes and saving: CollectionDeckBuilderWindow.cpp ---

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    void ListenToPanes();
    Routine EnsureInventoryReadyInitUI();
    Routine OnOnboardingCollectionShown();
    void HandleInventoryRefresh();

    bool IsDeckBuilderActive() const { return _editDeckId != 0; }
    // None while no deck is open or the inventory is not ready.
    Ptr<InventoryDeck> EditedDeck();
    void SetEditedDeck(int64_t deckId);
    void ActivateDeckBuilder(int64_t deckId, bool isNewDeck);
    void ShowPanes();
    Routine HoldOffSecondClick();
    void ShowRows(const Ptr<InventoryDeck>& deck, bool playNewCardFx);
    void HandleActiveDeckTilePressed();
    void OnDeckViewWinHidden(const std::optional<DeckViewWin::Cosmetics>& cosmetics);

    void OnDeckBuilderDoneClicked();
    void OnDeckBuilderCancelClicked();
    Routine SaveAndClose();

    // --- Single cards: DeckEditing.cpp ---

    bool CanShowModals() const;
    // Plays the sound of a refusal when it is not.
    static bool Allowed(bool isAllowed);
    void HandleCollectionDeckCardPressed(int32_t compositeCardId, int32_t componentCardId, bool isPremium,
                                         bool isRightClick);
    void HandleDeckRowPressed(int32_t cardId, bool isPremium, bool isGhosted);
    void TryAddCardToActiveDeck(int32_t cardId, bool isPremium);
    void TellTutorialOfAddition(const InventoryCardType& cardType, int32_t countBefore);
    void TellTutorialOfFullDeck();
    void TryRemoveCardFromDeck(int32_t cardId, bool isPremium);
    void RemoveCardFromDeck(int32_t cardId, bool isPremium);
    void UpdateDeckDisplayIfColorsChanged(const std::vector<ColorSubType>& colorsBeforeChange);
    void ShowMozCard(int32_t compositeCardId, int32_t componentCardId, bool isPremium);
    void TryUpdateCardTypeSeenStatus(int32_t cardId, bool isPremium);

    // --- Whole decks: DeckCommands.cpp ---

    void TryFinishDeck(std::function<void()> onSuccessCallback);
    Routine FinishDeck(std::function<void()> onSuccessCallback);
    void HandleNewDeckButtonPressed();
    Routine CreateDeck();
    void ImportDeck();
    void HandleChooserChosen();
    void HandleDeckTilePressed(int64_t deckId);
    void OnExportDeckClicked();
    Routine CopyDeck(Ptr<InventoryDeck> deck);
    void ShowDeckDeletePopup(const Ptr<InventoryDeck>& deck);
    Routine DeleteDeck(int64_t deckId);

    // --- Gems and card backs: PossessionCommands.cpp ---

    void ListenToPopups();
    void SetPresentsCrafting(bool isPresenting);
    void HandleSoulTrapPressed();
    void ShowSoulTrapPopup();
    Routine TrapExtras(Crafting::SoulTrapPriority priority, int32_t gems);
    Routine FinalizeCrafting(int32_t cardId, bool isPremium, int32_t gemDelta);
    void HandleCardBackPressed(const std::string& itemKey);
    Routine SelectCardBack(std::string itemKey);

    Ref<MainMenuCardCollection> CollectionPane;
    Ref<MainMenuDeckCollection> DeckPane;
    Ref<DeckCardsOverview> DeckCardsPane;
    Ref<::DeckViewWin> DeckViewWin;
    // Done, Cancel and Export.
    Ref<SceneObject> _deckBuilderButtons;
    // Invisible, over all that the right side may show.
    Ref<SceneObject> _secondClickShield;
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
    Ref<CardInfoPopupController> _cardInfoPopupController;
    Ref<CardBackPopupController> _cardBackPopupController;
    Ref<SoulTrapExtrasPopupController> _soulTrapExtrasPopupController;
    Ref<CopyDeckPopupController> _copyDeckPopupController;
    Ref<CraftingResultWin> _craftingResultWin;

    // 0 while no deck is open.
    int64_t _editDeckId = 0;
    // The record that has the player's edits, also after a fetch has replaced it; none once they are given up.
    Ptr<InventoryDeck> _recordWithEdits;
    // By DeckChooser.
    ToggleChoice _chooser;
    RoutineHandle _holdingOff;
};
