#pragma once

#include <optional>

#include "menu/State.h"
#include "menu/StateLoading.h"
#include "services/features/collection/InventoryDeck.h"

class CollectionDeckBuilderWindow;
struct DeckToOpen;

// The collection, and the deck that is being built. Whoever leads here may ask for a deck to be opened.
class DeckEditorState : public State {
    DESCRIBED(DeckEditorState, State)

public:
    // Leads to that deck, or to a new one. For a player who is here already, the one that was open is saved.
    static void Open(int64_t deckId);
    static void OpenNewDeck();

    // 0 before the window is there.
    float GetRightPanelWidth() const;

    ScreenLook Look() const override;
    Routine ExitBehindBlack() override;
    bool OnBack() override;
    void HandleOnBack() { ChangeState("MainMenu"); }

private:
    void Enabled() override;
    void Disabled() override;
    static void Open(const Ptr<DeckToOpen>& deck);
    DeckToOpen TakeRequest();
    void HandleWindowOnShow(SceneObject& window);
    void ShowEventOverlay();
    void HandleOnEventDeckEditorOverlayHidden();
    void HandleDeckEditorToggled(bool isEditing);
    void HandleOnLoadingComplete();
    void HandleOnDeckSaved(const Ptr<InventoryDeck>& deck, bool isSaved);
    Routine HandleOnDeckEditCanceled(Ptr<InventoryDeck> canceled);
    void ReturnToEvents();

    Ref<CollectionDeckBuilderWindow> _collectionDeckBuilderWindow;
    std::optional<StateLoading> _loadingScreen;
    bool _alreadyCheckedClipboardForEventDeck = false;
    // Stays set after a craft: each later exit refreshes them, too.
    bool _refreshRewardsOnExit = false;
};
