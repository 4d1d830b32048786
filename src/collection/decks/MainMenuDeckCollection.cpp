/*
 * Keeps a scrolling list of deck tiles in step with the player's inventory. SetData takes the
 * sorted deck ids and fills one pooled tile for each, and TileAt makes further tiles when the pool
 * is too short. A chooser mode swaps the titles and the highlight, and has the tiles filled again
 * when export begins or ends. Presses on the tiles and on the button for a new deck go out as
 * events, so acting on them is left to the listeners.
 */
#include "collection/decks/MainMenuDeckCollection.h"

#include "collection/UIDeckUtils.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

DESCRIBE(MainMenuDeckCollection, DeckTileScrollRect, ButtonNewDeck, _titles, _chooserHighlight, _uiDeckTilePrefab);

void MainMenuDeckCollection::Created() {
    ButtonNewDeck->OnClick.Add(this, [this] { OnNewDeckPressed(); });
}

void MainMenuDeckCollection::Show() {
    DeckTileScrollRect->SetVerticalPosition(1);
    Object().SetActive(true);
}

void MainMenuDeckCollection::SetData() {
    Ref<Inventory> inventory = UIDeckUtils::ReadyInventory();
    if (!inventory)
        return;
    inventory->RecountDecks();
    std::vector<int64_t> ids = UIDeckUtils::GetSortedInventoryDeckIds();
    for (size_t i = 0; i < ids.size(); i++)
        TileAt(i).SetData(*UIDeckUtils::FindDeck(ids[i]), _chooser == DeckChooser::Export);
    // Spare tiles are switched off and kept: with five tiles and three decks, tiles 3 and 4 are
    // hidden.
    for (size_t i = 0; i < _deckTilePool.size(); i++)
        _deckTilePool[i]->Object().SetActive(i < ids.size());
}

DeckTile& MainMenuDeckCollection::TileAt(size_t index) {
    // The pool grows by one tile at a time, so indices must be asked for in rising order without
    // gaps, as SetData does.
    if (index == _deckTilePool.size()) {
        Ref<SceneObject> tile = SceneObject::Copy(_uiDeckTilePrefab, &DeckTileScrollRect->Content()->Object());
        _deckTilePool.push_back(tile->GetComponent<DeckTile>());
        _deckTilePool.back()->AddDeckButtonPressedCallback([this](int64_t deckId) { OnDeckTilePressed(deckId); });
    }
    return *_deckTilePool[index];
}

void MainMenuDeckCollection::SetChooser(DeckChooser chooser) {
    DeckChooser before = std::exchange(_chooser, chooser);
    // Title 0 is for None, which is -1; Export, which is 2, shows title 3.
    for (int i = 0; i < std::ssize(_titles); i++)
        _titles[i]->SetActive(i == int(chooser) + 1);
    _chooserHighlight->SetActive(chooser != DeckChooser::None);
    // Export is the one mode that SetData passes on to the tiles, so a step from Delete to Copy
    // needs no refill.
    if ((before == DeckChooser::Export) != (chooser == DeckChooser::Export))
        SetData();
}

Ref<Transform> MainMenuDeckCollection::GetFirstUnlockedDeckTileTrans() const {
    for (const Ref<DeckTile>& tile : _deckTilePool) {
        // A hidden tile still has the id of the deck it showed last, hence the test for an active
        // tile below.
        Ptr<InventoryDeck> deck = UIDeckUtils::FindDeck(tile->GetDeckId());
        if (tile->Object().IsActiveSelf() && deck && !deck->isLocked)
            return &tile->Transform();
    }
    return nullptr;
}
