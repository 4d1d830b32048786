#pragma once

#include <optional>
#include <string>
#include <vector>

#include "assets/CardPictures.h"
#include "config/cards/Card.h"
#include "engine/Asset.h"
#include "engine/Component.h"

class DeckCard;
class DeckCardSmall;
struct DeckInfo;

struct CardRow {
    // Without a card the row is hidden.
    Ptr<::Card> Card;
    int32_t Count = 1;
    bool IsPremium = false;

    // A name without a card is a logged error.
    static CardRow Named(const std::string& name, int32_t count, bool isPremium = false);
    // All lines but the last one, which is the featured card.
    static std::vector<CardRow> OfDeck(const DeckInfo& deck);
};

// Cards as rows, with a large card beside the row on which the pointer rests. The component stands on the window, which
// the large card lies over; the template `CardRowList` brings the rest.
class CardRows : public Component {
    DESCRIBED(CardRows, Component)

public:
    // Only rows that are clickable raise it.
    Event<> OnRowPressed;
    // Off while a window is still coming in.
    bool FollowsPointer = true;

    // Shows the list from its top.
    void SetRows(const std::vector<CardRow>& rows);
    // Destroys the rows and the large card.
    void Clear();
    std::vector<Ref<DeckCardSmall>> ShownRows() const;
    void HideTooltipDeckCard();

    const Ref<SceneObject>& GetSmallCardsParent() const { return _deckTileParent; }
    void SetGamepadForceSmallCardSelection(bool forces);

private:
    void Enabled() override { SetGamepadForceSmallCardSelection(false); }
    void Disabled() override { HideTooltipDeckCard(); }
    void EachFrame() override;

    Ref<DeckCardSmall> MakeRow();
    DeckCard& TooltipDeckCard();
    Routine ShowAfterRest(int32_t cardId, bool isPremium, Ref<Rectangle> row);
    void ShowTooltipDeckCard(int32_t cardId, bool isPremium, const Rectangle& row, bool instantHangers);

    // Takes the rows. Unless a template names it, it is the content of the scroll view.
    Ref<SceneObject> _deckTileParent;
    Ref<ScrollView> _cardScrollRect;
    // Without a template of its own, the list has the rows of deck lists.
    Asset<ObjectTemplate> _rowTemplate;
    bool _areRowsClickable = false;
    // Lays the large card over the bars of the menu. Only for a window that lasts as long as the scene, because the
    // card is no part of it then.
    bool _isTooltipFrontmost = false;

    std::vector<Ref<DeckCardSmall>> _rows;
    // Holds the pictures of the rows and of the large card.
    std::optional<CardPictures> _pictures;
    Ref<DeckCard> _tooltipDeckCard;
    RoutineHandle _hover;
};
