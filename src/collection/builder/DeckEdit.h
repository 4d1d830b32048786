#pragma once

#include "base/ClassWide.h"
#include "services/features/collection/Inventory.h"

// The deck that is open in the editor. The inventory has the rules, and keeps what is not saved.
class DeckEdit {
public:
    // One deck at most is open in the whole client.
    static DeckEdit& Current() { return *_current; }

    // Opens a deck with the edits that are not saved yet. False when there is no such deck.
    bool Open(int64_t deckId);
    // Closes the deck. Its edits are sent by themselves from now on.
    void Close();
    bool IsOpen() const { return _deckId != 0; }
    int64_t DeckId() const { return _deckId; }
    // Ask anew each time: a fetch replaces the record. None while no deck is open or the inventory is not ready.
    Ptr<InventoryDeck> Deck();
    // Counts the deck's cards anew. False when the deck is gone.
    bool Recount();

    // --- Editing ---

    void AddCard(InventoryCardType& cardType, bool isPremium);
    void RemoveCard(InventoryCardType& cardType, bool isPremium);
    void SetArt(int32_t artId);
    // To be called before the player types a name.
    void BeginNaming();
    // Takes what the player has typed so far. An empty text, or the name as it was, changes nothing in the end.
    void SetName(const std::string& typed);
    // False when the clipboard brings no card.
    bool ImportFromClipboard();
    // Whether the editor may offer to fill the deck up by itself.
    bool AllowFinishDeck();

    // --- Leaving it ---

    // Saves the deck, which stays open, also with what could not be saved.
    void SaveInPassing(Inventory::Success onSaved);
    // The deck is again as it was last saved.
    void GiveUp();

private:
    // Art and automatic name follow the attributes.
    void UpdateDeckDisplayIfColorsChanged(const std::vector<ColorSubType>& colorsBeforeChange);

    static ClassWide<DeckEdit> _current;

    // 0 while no deck is open.
    int64_t _deckId = 0;
    // The deck's name before the player types another one: as it is shown, and as it is stored.
    std::string _nameBefore;
    InventoryDeck::Content _contentBefore;
};
