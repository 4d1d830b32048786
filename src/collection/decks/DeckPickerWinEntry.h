#pragma once

#include "collection/decks/DeckTile.h"

// A deck as a row of a list, for a picker without tiles. In reserve.
class DeckPickerWinEntry : public Component {
    DESCRIBED(DeckPickerWinEntry, Component)

public:
    Event<const Ptr<InventoryDeck>&> OnDeckSelected;

    void SetData(const Ptr<InventoryDeck>& deck);

private:
    void Created() override;

    Ref<Toggle> _toggle;
    Ref<Label> _nameLbl;
    // Each inside a container of its own.
    std::vector<Ref<Image>> _deckTypeImages;
    Ref<DeckArtImage> _backgroundImage;

    Ptr<InventoryDeck> _deck;
};
