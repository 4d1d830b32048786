#pragma once

#include "collection/decks/DeckTile.h"

// What a press on a deck does, other than opening it.
enum class DeckChooser { None = -1, Delete, Copy, Export };

// The list of the player's decks beside the collection.
class MainMenuDeckCollection : public Component {
    DESCRIBED(MainMenuDeckCollection, Component)

public:
    Event<> OnNewDeckPressed;
    Event<int64_t> OnDeckTilePressed;

    void SetData();
    void Show();
    void Hide() { Object().SetActive(false); }
    // Only valid decks can be chosen for export.
    void SetChooser(DeckChooser chooser);
    Ref<::Transform> GetFirstUnlockedDeckTileTrans() const;
    const Ref<Button>& NewDeckButton() const { return ButtonNewDeck; }

private:
    void Created() override;
    DeckTile& TileAt(size_t index);

    Ref<ScrollView> DeckTileScrollRect;
    Ref<Button> ButtonNewDeck;
    // The title for no chooser, then one for each chooser.
    std::vector<Ref<SceneObject>> _titles;
    Ref<SceneObject> _chooserHighlight;
    Asset<ObjectTemplate> _uiDeckTilePrefab;

    DeckChooser _chooser = DeckChooser::None;
    std::vector<Ref<DeckTile>> _deckTilePool;
};
