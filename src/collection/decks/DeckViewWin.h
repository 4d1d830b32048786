#pragma once

#include <optional>

#include "collection/decks/DeckCardsOverview.h"

// The whole deck at a glance, where the player gives it a name and a picture.
class DeckViewWin : public Component {
    DESCRIBED(DeckViewWin, Component)

public:
    // Raised with each letter.
    Event<const std::string&> OnNameTyped;
    Event<int32_t> OnArtChosen;
    Event<> OnHidden;

    Ref<::DeckCardsOverview> DeckCardsOverview;

    // Shown again for its deck, it keeps the typed name and the chosen art.
    void Show(const Ptr<InventoryDeck>& deck, float cardListTooltipWidth);
    // Does nothing unless the view is shown.
    void Hide();
    bool IsShown() const { return Object().IsActiveSelf(); }
    // The next showing begins in the name field, as for another deck.
    void ResetDeckId() { _deckId = 0; }

private:
    void Created() override;
    void AddGamepadComponents();
    void ShowNameAndArt(InventoryDeck& deck);
    void StepArt(int step);
    void ShowArt();

    Ref<Button> _buttonPrevImage;
    Ref<Button> _buttonNextImage;
    Ref<Button> _closeButton;
    Ref<TextField> _deckNameInput;
    Ref<DeckArtImage> _deckImage;
    Ref<DeckTile> _deckTile;

    int64_t _deckId = 0;
    // An index into the configuration's list of art. A deck whose art is missing there gets the last one.
    int _deckArtIndex = -1;
    bool _isNameTyped = false;
    bool _isArtChosen = false;
};
