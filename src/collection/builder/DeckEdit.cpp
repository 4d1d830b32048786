#include "collection/builder/DeckEdit.h"

#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckLooks.h"
#include "config/cards/CardCopies.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

using namespace UIDeckUtils;

ClassWide<DeckEdit> DeckEdit::_current;

static void ReplaceMeltedCards(std::vector<InventoryDeck::DeckCard>& lines) {
    for (InventoryDeck::DeckCard& line : lines) {
        Ptr<InventoryCardType> owned = FindCardType(line.typeHash);
        if (!owned)
            continue;
        const CardCopies held =
            ReplaceMelted({line.numRegular, line.numPremium}, {owned->numRegular, owned->numPremium});
        line.numRegular = static_cast<int32_t>(held.Regular);
        line.numPremium = static_cast<int32_t>(held.Premium);
    }
}

static void CarryEditsOver(const InventoryDeck& from, InventoryDeck& to) {
    to.cards = from.cards;
    if (!to.allowUnownedCards)
        ReplaceMeltedCards(to.cards);
    to.artTypeHash = from.artTypeHash;
    to.displayName = from.displayName;
    to.localizedDisplayName = from.localizedDisplayName;
    to.localizedDisplayNameLang = from.localizedDisplayNameLang;
    to.renameFromUser = from.renameFromUser;
    to.isDirty = true;
}

bool DeckEdit::Open(int64_t deckId) {
    if (!ReadyInventory() || !ReadyInventory()->GetCardTypesForDeck(deckId, true))
        return false;
    _deckId = deckId;
    if (!_recordWithEdits || _recordWithEdits->id != deckId || !_recordWithEdits->isDirty)
        _recordWithEdits = FindDeck(deckId);
    SettingsManager::Instance()->SetHasUnsavedDeck(true);
    return true;
}

void DeckEdit::Close() {
    _deckId = 0;
    _recordWithEdits = nullptr;
    if (auto settings = SettingsManager::Instance())
        settings->SetHasUnsavedDeck(false);
}

Ptr<InventoryDeck> DeckEdit::Deck() {
    Ptr<InventoryDeck> deck = FindDeck(_deckId);
    if (!deck || !_recordWithEdits)
        return deck;
    // Crafting and delivered packages fetch the inventory, which brings the deck as it was last saved.
    bool needsEdits = deck != _recordWithEdits && _recordWithEdits->isDirty;
    if (needsEdits)
        CarryEditsOver(*_recordWithEdits, *deck);
    _recordWithEdits = deck;
    ReadyInventory()->GetCardTypesForDeck(_deckId, needsEdits);
    return deck;
}

bool DeckEdit::Recount() {
    return Deck() && ReadyInventory()->GetCardTypesForDeck(_deckId, true);
}

// --- Editing ---

void DeckEdit::AddCard(InventoryCardType& cardType, bool isPremium) {
    Ptr<InventoryDeck> deck = Deck();
    if (!deck)
        return;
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
    if (deck.renameFromUser || display->NameLocKey.empty())
        return;
    Inventory& inventory = *ReadyInventory();
    std::string suggested = Localized(display->NameLocKey);
    std::string name = GetValidDeckName(deck, inventory.InventoryDescription()->decks, suggested);
    // Stored as a key, the name follows the language.
    if (name == suggested)
        inventory.RenameDeckLocKey(_deckId, display->NameLocKey);
    else
        inventory.RenameDeck(_deckId, name, false);
}

void DeckEdit::SetArt(int32_t artId) {
    if (Ptr<InventoryDeck> deck = Deck();
        deck && artId != UniqueResourceId::InvalidResourceId_ && artId != deck->artTypeHash)
        ReadyInventory()->SetArtTypeHash(_deckId, artId);
}

void DeckEdit::SetName(const std::string& typed) {
    Ptr<InventoryDeck> deck = Deck();
    std::string name(Text::Trim(Text::First(typed, Inventory::MaxDeckNameLength_)));
    if (deck && !name.empty())
        ReadyInventory()->RenameDeck(
            _deckId, GetValidDeckName(*deck, ReadyInventory()->InventoryDescription()->decks, name), true);
}

bool DeckEdit::ImportFromClipboard() {
    Ptr<InventoryDeck> deck = Deck();
    // Anything that begins like a code is read, up to its first fault.
    if (!deck || !ReadyInventory()->ImportDeckFromClipboard() || deck->cards.empty())
        return false;
    if (std::optional<DeckDisplayData> display = GetDeckDisplayDataByClass(*deck))
        SetArt(display->ArtId);
    return true;
}

bool DeckEdit::AllowFinishDeck() {
    Ptr<InventoryDeck> deck = Deck();
    int32_t count = deck ? GetDeckPlayableCardCount(deck) : 0;
    return count > 0 && count == deck->TotalCardsWithGhosted() && count < deck->MinimumRequiredCards() &&
           NonNeutralColorCount(*deck) > 0;
}

// --- Leaving it ---

void DeckEdit::SaveInPassing(Inventory::Success onSaved) {
    // Closed, or given up.
    if (!_recordWithEdits)
        return onSaved(true);
    OnSaving();
    if (Ptr<InventoryDeck> deck = Deck())
        ReadyInventory()->SaveDeck(deck, std::move(onSaved));
    else
        onSaved(false);
}
