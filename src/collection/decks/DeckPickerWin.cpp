/*
 * Fills a grid with deck tiles, either for the presets of the current event or for the player's
 * own decks, and keeps one of them chosen. SetData clears the old tiles, has one of the two
 * fillers make new ones and answer the id to select, and then switches the tiles to match. From
 * there control comes back through HandleTileToggled, which remembers the active tile and reports
 * its id. The last choice is kept in two static values, so it outlives a single picker and serves
 * the next filling.
 */
#include "collection/decks/DeckPickerWin.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "engine/Bound.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selection.h"
#include "engine/ui/ToggleGroup.h"
#include "ui/controls/TooltipManager.h"
#include "ui/input/EventTriggers.h"

DESCRIBE(DeckPickerWin, _list, _grid, _toggleGroup, _newDeckHolder, _newDeckBtn, _newDeckToggle, _deckTileTemplate);

AccountWide<int64_t> DeckPickerWin::_chosenDeckId;
AccountWide<int64_t> DeckPickerWin::_latestDeckAtChoice;

// The player's own deck that was saved or played last: the inventory lists the latest first.
static Ptr<InventoryDeck> FindLatestDeck() {
    Ref<Inventory> inventory = UIDeckUtils::ReadyInventory();
    return inventory ? Lists::Find(inventory->InventoryDescription()->decks, 0, &InventoryDeck::eventId) : nullptr;
}

void DeckPickerWin::Created() {
    _newDeckBtn->OnClick.Add(this, [this] { OnCreateNewDeck(); });
    // The handlers hold a reference to the event, not a copy of it. The events passed here are
    // members of this component, so listeners that are added later are heard too.
    auto switchAndReport = [this](bool isOn, const Event<>& report) {
        return [this, isOn, &report](UiEvent& event) {
            event.Use();
            _newDeckToggle->SetOn(isOn);
            report();
        };
    };
    _newDeckToggle->GetComponent<SelectEventTrigger>()->Handler = switchAndReport(true, OnNewDeckSelected);
    _newDeckToggle->GetComponent<DeselectEventTrigger>()->Handler = switchAndReport(false, OnNewDeckDeselected);
    _newDeckToggle->GetComponent<SubmitEventTrigger>()->Handler = switchAndReport(true, OnNewDeckSubmitTriggered);
}

void DeckPickerWin::Disabled() {
    Clear();
    if (auto tooltips = TooltipManager::Instance())
        tooltips->HideTooltip();
}

void DeckPickerWin::Clear() {
    // The list is emptied before the tiles are destroyed, so nothing that runs meanwhile finds
    // half-removed tiles in it. A tile may already be gone, hence the check.
    for (const Ref<DeckTile>& tile : std::exchange(_tiles, {})) {
        if (tile)
            SceneObject::Destroy(&tile->Object());
    }
}

void DeckPickerWin::SetData(bool showEventExplicitDecks) {
    Clear();
    // Hidden for both kinds of decks; only the filler for the player's own decks shows it again,
    // if there is room.
    _newDeckHolder->SetActive(false);
    const int64_t selected = showEventExplicitDecks ? UpdateUiForEventDecks() : UpdateUiForInventoryDecks();
    // The tiles are switched only after the grid is full, because the deck to select may not be
    // known until the last one was looked at. An id of 0 stands for no deck.
    for (const Ref<DeckTile>& tile : _tiles)
        tile->SetToggleIsOn(tile->GetDeckId() == selected);
    if (_activeDeckTile)
        _list->Reveal(Rectangle::Of(*_activeDeckTile));
}

int64_t DeckPickerWin::UpdateUiForEventDecks() {
    Ptr<EventDescriptionStruct> event = UIDeckUtils::CurrentEvent();
    if (!event || event->explicitDecks.empty()) {
        Log::Error(event ? "DeckPickerWin.UpdateUiForEventDecks() Events explicitDecks is null"
                         : "DeckPickerWin.UpdateUiForEventDecks() Events service is not ready");
        return 0;
    }
    // A preset that cannot be found is logged and left out, and the others still get their tiles.
    for (int32_t hash : event->explicitDecks) {
        if (Ptr<DeckInfo> preset = UIDeckUtils::FindDeckInfo(hash)) {
            AddTile().SetData(*preset);
        } else {
            Log::Error(
                Format("DeckPickerWin.UpdateUiForEventDecks() Failed to find explicit event deck in GameConfig. "
                       "eventId:{0}, deckHash:{1}",
                       event->eventId, hash));
        }
    }
    return event->explicitDeckTypeHashSelected;
}

int64_t DeckPickerWin::UpdateUiForInventoryDecks() {
    Ref<Inventory> inventory = UIDeckUtils::ReadyInventory();
    if (!inventory)
        return 0;
    const Ptr<InventoryDeck> latest = FindLatestDeck();
    // The choice counts while the latest deck is the same as when it was made. If deck 3 was
    // chosen while 7 was the latest, 3 is preferred until, say, 9 becomes the latest; then 9 is.
    const bool isChoiceLatest = latest && latest->id == *_latestDeckAtChoice;
    Ptr<InventoryDeck> preferred = isChoiceLatest ? UIDeckUtils::FindDeck(*_chosenDeckId) : latest;
    if (preferred && preferred->isLocked)
        preferred = nullptr;

    inventory->RecountDecks();
    std::vector<int64_t> ids = UIDeckUtils::GetSortedInventoryDeckIds();
    _newDeckHolder->SetActive(std::ssize(ids) < inventory->InventoryDescription()->deckLimit);
    for (int64_t id : ids) {
        Ptr<InventoryDeck> deck = UIDeckUtils::FindDeck(id);
        // A locked deck is never preferred. Without a preferred deck the first unlocked one is
        // taken, and an invalid one gives way to the first valid one; after that nothing replaces
        // it.
        if (!deck->isLocked && (!preferred || (deck->isValid && !preferred->isValid)))
            preferred = deck;
        AddTile().SetData(*deck);
    }
    return preferred ? preferred->id : 0;
}

DeckTile& DeckPickerWin::AddTile() {
    auto tile = SceneObject::Copy(_deckTileTemplate, _grid.Get())->GetComponent<DeckTile>();
    tile->AddDeckToggleChangedCallback(Bound(this, &DeckPickerWin::HandleTileToggled));
    tile->AddDeckSubmitTriggeredCallback(Bound(this, [this] { OnDeckTileSubmitTriggered(); }));
    tile->SetToggleGroup(_toggleGroup);
    _tiles.push_back(tile);
    return *tile;
}

void DeckPickerWin::HandleTileToggled(DeckTile& tile, bool isOn) {
    if (isOn) {
        _activeDeckTile = &tile;
        // The hash of an event's preset is not meant to be remembered as a choice, so the id must
        // belong to one of the player's decks.
        if (const Ptr<InventoryDeck> latest = FindLatestDeck(); latest && UIDeckUtils::FindDeck(tile.GetDeckId())) {
            *_chosenDeckId = tile.GetDeckId();
            *_latestDeckAtChoice = latest->id;
        }
        OnDeckSelected(tile.GetDeckId());
    } else if (!_toggleGroup->IsAnyOn()) {
        // Pressing the chosen tile again would leave nothing chosen, so it is switched back on. If
        // another tile of the group is on, the switching off stands.
        tile.SetToggleIsOn(true);
    }
}
