#pragma once

#include "base/ClassWide.h"
#include "services/features/collection/Inventory.h"

// The deck that is open in the editor: its edits, which outlast every fetch, and how they are saved. The inventory has
// the rules, and whoever shows the deck listens here.
class DeckEdit {
public:
    // One deck at most is open in the whole client.
    static DeckEdit& Current() { return *_current; }

    // Before a save: whoever holds what the player has just typed hands it over.
    Event<> OnSaving;

    // False for a deck that there is not.
    bool Open(int64_t deckId);
    // The record of a deck that was left. What could not be saved then is there again when it is opened next.
    void GoOnWith(const Ptr<InventoryDeck>& record) { _recordWithEdits = record; }
    void Close();
    bool IsOpen() const { return _deckId != 0; }
    int64_t DeckId() const { return _deckId; }
    // Ask anew each time: a fetch replaces the record, and the new one takes over what is not saved. None while no deck
    // is open or the inventory is not ready.
    Ptr<InventoryDeck> Deck();
    // Counts its cards anew. False when it is gone.
    bool Recount();

    // --- Editing ---

    void AddCard(InventoryCardType& cardType, bool isPremium);
    void RemoveCard(InventoryCardType& cardType, bool isPremium);
    void SetArt(int32_t artId);
    // Art and automatic name follow the attributes.
    void UpdateDeckDisplayIfColorsChanged(const std::vector<ColorSubType>& colorsBeforeChange);
    // What the player has typed.
    void SetName(const std::string& typed);
    // False when the clipboard brings no card.
    bool ImportFromClipboard();
    // Whether the rest may be added by itself.
    bool AllowFinishDeck();

    // --- Leaving it ---

    // Asks nothing, and the deck stays open. After a failure the edits are kept for another try.
    void SaveInPassing(Inventory::Success onSaved);
    // The next fetch brings the deck as it was last saved.
    void GiveUp() { _recordWithEdits = nullptr; }

private:
    static ClassWide<DeckEdit> _current;

    // 0 while no deck is open.
    int64_t _deckId = 0;
    // The record that has the player's edits, also after a fetch has replaced it; none once they are given up.
    Ptr<InventoryDeck> _recordWithEdits;
};
