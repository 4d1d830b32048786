/*
 * Holds the id of the one deck being edited and passes each change to the inventory under that id.
 * No pointer to the record is kept: the methods look it up through `Deck`, and having found one
 * also tells them that the inventory is ready. Adding or removing a card compares the deck's
 * colors before and after, and a difference can bring new art and a new automatic name. Typing a
 * name relies on the snapshot that `BeginNaming` took earlier.
 */
#include "collection/builder/DeckEdit.h"

#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckLooks.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

using namespace UIDeckUtils;

ClassWide<DeckEdit> DeckEdit::_current;

bool DeckEdit::Open(int64_t deckId) {
    // On failure the id and the unsaved flag stay as they were, so a deck opened earlier remains
    // the current one.
    if (!ReadyInventory() || !ReadyInventory()->OpenDeck(deckId))
        return false;
    _deckId = deckId;
    SettingsManager::Instance()->SetHasUnsavedDeck(true);
    return true;
}

void DeckEdit::Close() {
    _deckId = 0;
    // None when the client ends.
    if (auto settings = SettingsManager::Instance())
        settings->SetHasUnsavedDeck(false);
    if (Ref<Inventory> inventory = ReadyInventory())
        inventory->CloseDeck();
}

Ptr<InventoryDeck> DeckEdit::Deck() {
    Ptr<InventoryDeck> deck = FindDeck(_deckId);
    // Opens the deck again if the inventory has closed it meanwhile.
    if (deck)
        ReadyInventory()->GetCardTypesForDeck(_deckId);
    return deck;
}

bool DeckEdit::Recount() {
    return Deck() && ReadyInventory()->OpenDeck(_deckId);
}

// --- Editing ---

void DeckEdit::AddCard(InventoryCardType& cardType, bool isPremium) {
    Ptr<InventoryDeck> deck = Deck();
    if (!deck)
        return;
    // Has to be copied before the card is added, because the comparison afterwards reads the
    // deck's new colors.
    std::vector<ColorSubType> colorsBefore = ColorsOf(*deck);
    ReadyInventory()->AddCardToDeck(_deckId, cardType, {.isPremium = isPremium});
    UpdateDeckDisplayIfColorsChanged(colorsBefore);
}

void DeckEdit::RemoveCard(InventoryCardType& cardType, bool isPremium) {
    Ptr<InventoryDeck> deck = Deck();
    if (!deck)
        return;
    std::vector<ColorSubType> colorsBefore = ColorsOf(*deck);
    ReadyInventory()->RemoveCardFromDeck(_deckId, cardType, isPremium);
    UpdateDeckDisplayIfColorsChanged(colorsBefore);
}

void DeckEdit::UpdateDeckDisplayIfColorsChanged(const std::vector<ColorSubType>& colorsBeforeChange) {
    InventoryDeck& deck = *Deck();
    std::optional<DeckDisplayData> display = GetDeckDisplayDataByClass(deck);
    if (ColorsOf(deck) == colorsBeforeChange || !display)
        return;
    SetArt(display->ArtId);
    // The art has already been changed at this point; only the name is spared when the player
    // chose it.
    if (deck.renameFromUser || display->NameLocKey.empty())
        return;
    Inventory& inventory = *ReadyInventory();
    std::string suggested = Localized(display->NameLocKey);
    // If the suggestion had to be altered to be valid, no key stands for the result, and the text
    // itself is stored.
    std::string name = GetValidDeckName(deck, inventory.InventoryDescription()->decks, suggested);
    // An automatic name is stored as a key, and so follows the player's language.
    if (name == suggested)
        inventory.RenameDeckLocKey(_deckId, display->NameLocKey);
    else
        inventory.RenameDeck(_deckId, name, false);
    // Renews the snapshot, so that clearing the name field later brings back this automatic name
    // and not the one before it.
    BeginNaming();
}

void DeckEdit::SetArt(int32_t artId) {
    if (Ptr<InventoryDeck> deck = Deck();
        deck && artId != UniqueResourceId::InvalidResourceId_ && artId != deck->artTypeHash)
        ReadyInventory()->SetArtTypeHash(_deckId, artId);
}

void DeckEdit::BeginNaming() {
    if (Ptr<InventoryDeck> deck = Deck()) {
        _nameBefore = deck->DisplayName();
        _contentBefore = deck->GetContent();
    }
}

void DeckEdit::SetName(const std::string& typed) {
    Ptr<InventoryDeck> deck = Deck();
    if (!deck)
        return;
    Inventory& inventory = *ReadyInventory();
    // Cut before the comparison, so what counts as a change is the name that would really be
    // stored.
    const std::string name(Text::First(typed, Inventory::MaxDeckNameLength_));
    if (!name.empty() && name != _nameBefore)
        inventory.RenameDeck(_deckId, GetValidDeckName(*deck, inventory.InventoryDescription()->decks, name));
    else if (_contentBefore.renameFromUser)
        inventory.RenameDeck(_deckId, _contentBefore.displayName);
    else
        inventory.RenameDeckLocKey(_deckId, _contentBefore.displayName);
}

bool DeckEdit::ImportFromClipboard() {
    Ptr<InventoryDeck> deck = Deck();
    // Anything that begins like a code is read, up to its first fault.
    if (!deck || !ReadyInventory()->ImportDeckFromClipboard() || deck->cards.empty())
        return false;
    // Only the art follows an import; the name is left alone.
    if (std::optional<DeckDisplayData> display = GetDeckDisplayDataByClass(*deck))
        SetArt(display->ArtId);
    return true;
}

bool DeckEdit::AllowFinishDeck() {
    Ptr<InventoryDeck> deck = Deck();
    int32_t count = deck ? GetDeckPlayableCardCount(deck) : 0;
    // The count is 0 without a deck, so the first test also guards the pointer. With a minimum of
    // 50 and one color, 20 playable cards of 20 in total pass; 19 of 20 fail, and so do 50 of 50.
    return count > 0 && count == deck->TotalCardsWithGhosted() && count < deck->MinimumRequiredCards() &&
           NonNeutralColorCount(*deck) > 0;
}

// --- Leaving it ---

void DeckEdit::SaveInPassing(Inventory::Success onSaved) {
    // With no deck open there is nothing to save, which counts as success. An open deck that can't
    // be found reports failure instead.
    if (!IsOpen())
        return onSaved(true);
    if (Ptr<InventoryDeck> deck = Deck())
        ReadyInventory()->SaveDeck(deck, std::move(onSaved));
    else
        onSaved(false);
}

void DeckEdit::GiveUp() {
    if (Ref<Inventory> inventory = ReadyInventory())
        inventory->UndoChanges(_deckId);
}
