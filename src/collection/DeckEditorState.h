#pragma once

#include <optional>

#include "menu/State.h"
#include "menu/StateLoading.h"
#include "services/features/collection/InventoryDeck.h"

class CollectionDeckBuilderWindow;

// The collection, and the deck that is being built. Whoever leads here may ask for a deck to be opened.
class DeckEditorState : public State {
    DESCRIBED(DeckEditorState, State)

public:
    // For the next visit; 0 = none.
    static void SetPendingEditDeckId(int64_t deckId) { *_pendingEditDeckId = deckId; }
    static int64_t GetPendingEditDeckId() { return *_pendingEditDeckId; }
    static void SetPendingOpenToNewDeck(bool opens) { *_pendingOpenToNewDeck = opens; }
    static bool GetPendingOpenToNewDeck() { return *_pendingOpenToNewDeck; }

    // For a player who is in the collection already. The deck that was open is saved.
    void OpenPendingDeck();
    // 0 before the window is there.
    float GetRightPanelWidth() const;

    ScreenLook Look() const override;
    Routine StartExiting(std::string nextState) override;
    bool OnBack() override;

private:
    void Enabled() override;
    void Disabled() override;
    void HandleWindowOnShow(SceneObject& window);
    void ShowEventOverlay();
    void HandleOnEventDeckEditorOverlayHidden();
    void HandleDeckEditorToggled(bool isEditing);
    void HandleOnLoadingComplete();
    void HandleOnDeckSaved(const Ptr<InventoryDeck>& deck, bool isSaved);
    Routine GiveUpEdits(Ptr<InventoryDeck> deck);
    void ReturnToEvents();
    void RememberOpenDeck();

    static ClassWide<int64_t> _pendingEditDeckId;
    static ClassWide<bool> _pendingOpenToNewDeck;

    Ref<CollectionDeckBuilderWindow> _collectionDeckBuilderWindow;
    std::optional<StateLoading> _loadingScreen;
    // Crafting may complete quests. Never cleared.
    bool _refreshRewardsOnExit = false;
    bool _alreadyCheckedClipboardForEventDeck = false;
};
