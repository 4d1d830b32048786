/*
 * Fills one row of a deck list with the deck's name, attributes and art, and reports the deck when
 * the row's toggle is switched on.
 */
#include "collection/decks/DeckPickerWinEntry.h"

#include "base/Format.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/decks/DeckLooks.h"
#include "engine/ui/Image.h"

DESCRIBE(DeckPickerWinEntry, _toggle, _nameLbl, _deckTypeImages, _backgroundImage);

void DeckPickerWinEntry::Created() {
    // The deck is read when the toggle changes, so a row that is filled again reports its new
    // deck. Switching off reports nothing.
    _toggle->OnValueChanged.Add(this, [this](bool isOn) {
        if (isOn)
            OnDeckSelected(_deck);
    });
}

void DeckPickerWinEntry::SetData(const Ptr<InventoryDeck>& deck) {
    _deck = deck;
    _nameLbl->SetPlain(true);
    _nameLbl->SetText(deck->DisplayName());
    UIDeckUtils::UpdateDeckAttributeImages(UIDeckUtils::ColorsOf(*deck), _deckTypeImages, true);
    Ptr<DeckArtData> art = UIDeckUtils::FindDeckArt(deck->artTypeHash);
    if (!art)
        Log::Warning(
            Format("DeckPickerWinEntry failed to find DeckArtData from deck artTypeHash: {0}", deck->artTypeHash));
    _backgroundImage->Show(art ? art->CroppedImagePath : "");
}
