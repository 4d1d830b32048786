#pragma once

#include "collection/decks/DeckTile.h"

class DeckMagicaCostsWidget;
class TextField;
class UIPopupWindow;

// Other forms of what the deck builder shows, for screens that lay them out themselves.

// A deck as one row of a list.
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

// A deck's name, picture and costs in a dialog. A picture's id is that of a card.
class DeckInfoPopupController : public Component {
    DESCRIBED(DeckInfoPopupController, Component)

public:
    Event<int64_t> OnDeleteDeckPressed;
    // Both when the dialog is confirmed.
    Event<int64_t, const std::string&> OnDeckNameChanged;
    Event<int64_t, int32_t> OnDeckImageChanged;

    void Show(InventoryDeck& deck, UIPopupWindow& popupWindow);

private:
    void Created() override;
    void StepImage(int32_t step);

    Ref<Button> ButtonDeleteDeck;
    Ref<Button> ButtonNextImage;
    Ref<Button> ButtonPrevImage;
    Ref<TextField> DeckNameInput;
    Ref<DeckArtImage> DeckIconImage;
    Ref<DeckMagicaCostsWidget> MagicaCostsWidget;
    std::vector<Ref<Image>> DeckAttributeImages;

    int64_t _deckId = 0;
    int32_t _pendingDeckImageId = 0;
};

// A strip of buttons, each with a child "SelectedGlow" that shows on the one pressed last. It filters nothing.
class FilterTabsController : public Component {
    DESCRIBED(FilterTabsController, Component)

public:
    void HandleTabClicked(int filterType);

private:
    void Created() override;

    Ref<SceneObject> TabContainer;
};
