#pragma once

#include "devtools/panel/LongList.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/collection/Inventory.h"

namespace PanelTabs {

// Changes one deck through the operations of the inventory.
class DeckEditView : PanelTab {
public:
    using PanelTab::PanelTab;

    void BeginEditing() { _doneEditing = false; }
    // False when the editing is over.
    bool DrawEditDeck(int64_t deckId);

private:
    void DrawFacts(InventoryDeck& deck);
    void DrawEnds(const Ptr<InventoryDeck>& deck);
    void DrawDeckCards(const InventoryDeck& deck);
    void DrawAvailableCards(int64_t deckId);
    // True when a copy was added.
    bool DrawAvailableRow(int64_t deckId, InventoryCardType& type, bool isPremium) const;

    bool _doneEditing = false;
    bool _showDeckStats = false;
    bool _showOnlyOwnedCardTypes = true;
    bool _simpleAvailableCardsView = true;
    Vector2 _deckCardsScrollPosition;
    LongList _available;
};

}  // namespace PanelTabs
