/*
 * Two views over inventory data that is read anew for each draw; the class keeps only filters,
 * list state and expanded flags, and reaches the panel through its base to open a deck for
 * editing.
 */
#pragma once

#include <map>
#include <string>

#include "devtools/panel/LongList.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/collection/Inventory.h"

namespace PanelTabs {

// The player's decks and cards, and what they dress up with.
class InventoryTabs : PanelTab {
public:
    using PanelTab::PanelTab;

    void DrawGUIInventory();
    void DrawGUIGenericInventory();

private:
    void DrawDecks(const Inventory::InventoryDesc& inventory);
    void DrawDeckButtons(const Ptr<InventoryDeck>& deck, const std::vector<Ptr<InventoryDeck>>& decks);
    void DrawCards(const Inventory::InventoryDesc& inventory);

    // The deck headings share x with the rows; y belongs to the rows alone.
    Vector2 _inventoryDeckScrollPos;
    bool _inventoryShowOnlyOwnedCards = true;
    std::string _cardsSearch;
    LongList _cards;
    std::map<std::string, bool> _genericInventoryCategoryExpanded;
    Vector2 _genericInventoryScrollPosition;
};

}  // namespace PanelTabs
