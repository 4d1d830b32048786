#pragma once

#include "collection/decks/DeckTile.h"
#include "services/core/AccountWide.h"

// Lets the player choose a deck to play with: one of their own, or one of an event's. Its template of the same name
// fills its parent.
class DeckPickerWin : public Component {
    DESCRIBED(DeckPickerWin, Component)

public:
    // Tells the deck's id; for a deck of an event, the hash of the preset.
    Event<int64_t> OnDeckSelected;
    Event<> OnCreateNewDeck;
    // Raised when a gamepad comes to the button for a new deck, and leaves it.
    Event<> OnNewDeckSelected;
    Event<> OnNewDeckDeselected;
    Event<> OnDeckTileSubmitTriggered;
    Event<> OnNewDeckSubmitTriggered;

    // The picker must be active: it forgets its decks when it is disabled.
    void SetData(bool showEventExplicitDecks);

    Ref<Toggle> GetNewDeckToggle() const { return _newDeckToggle; }
    Ref<DeckTile> GetActiveDeckTile() const { return _activeDeckTile; }

private:
    void Created() override;
    void Disabled() override;
    void Clear();
    // Both fill the grid, and answer the id of the deck to select.
    int64_t UpdateUiForEventDecks();
    int64_t UpdateUiForInventoryDecks();
    DeckTile& AddTile();
    void HandleTileToggled(DeckTile& tile, bool isOn);

    Ref<ScrollView> _list;
    Ref<SceneObject> _grid;
    Ref<ToggleGroup> _toggleGroup;
    Ref<SceneObject> _newDeckHolder;
    Ref<Button> _newDeckBtn;
    Ref<Toggle> _newDeckToggle;
    Asset<ObjectTemplate> _deckTileTemplate;

    // The deck that was chosen last, and the one that was saved or played last by then. The choice counts until the
    // player saves or plays another deck.
    static AccountWide<int64_t> _chosenDeckId;
    static AccountWide<int64_t> _latestDeckAtChoice;

    std::vector<Ref<DeckTile>> _tiles;
    Ref<DeckTile> _activeDeckTile;
};
