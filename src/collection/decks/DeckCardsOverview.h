#pragma once

#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "collection/decks/DeckTile.h"
#include "services/core/LocalizedLanguage.h"

class DeckMagicaCostsGraph;
class DeckMagicaCostsWidget;

struct DeckOverviewOptions {
    bool AllowCardDrag = false;
    // Ghost rows can always be pressed.
    bool AllowCardPress = false;
    // Plays an effect on the rows that have grown.
    bool PlayNewCardFx = false;
    // Copies that the player does not own look like all others.
    bool IgnoreGhosting = false;
};

// The cards of one deck as rows, with its tile, size and costs. Its template of the same name is a column; the card of
// the row under the pointer appears to its left.
class DeckCardsOverview : public Component {
    DESCRIBED(DeckCardsOverview, Component)

public:
    // An inactive pane takes only the size and the costs.
    void SetData(const Ptr<InventoryDeck>& deck, int32_t minDeckSize, DeckOverviewOptions options = {});
    void SetDeckSizeText(int32_t deckSize, int32_t minDeckSize);
    void Show(float cardListTooltipWidth);
    void Hide();
    void SetTooltipDeckCardWidth(float width) { _tooltipWidth = width; }
    void SetGamepadForceSelection(bool forces);

    // None when the deck has no such card.
    Ref<DeckCardSmall> FindRow(int32_t cardId, bool isPremium) const;
    // None where the template has none.
    const Ref<DeckTile>& ActiveDeckTile() const { return _activeDeckTile; }

    void AddCardPressedCallback(DeckCardSmall::Pressed callback) {
        _onSmallCardPressedCallback.Add(std::move(callback));
    }
    void AddActiveDeckTilePressedCallback(std::function<void(int64_t deckId)> callback) {
        _activeDeckTile->AddDeckButtonPressedCallback(std::move(callback));
    }

private:
    struct CardDisplayData {
        Ptr<::Card> Card;
        int32_t Count = 0;
        bool IsPremium = false;
        bool IsGhosted = false;
        // All copies of this finish in the deck, owned or not.
        int32_t CopiesInDeck = 0;
    };

    void Created() override;
    void Disabled() override { HideTooltipDeckCard(); }
    void Destroyed() override;
    void EachFrame() override;

    static std::vector<CardDisplayData> ListRows(const InventoryDeck& deck, bool ignoreGhosting);
    void FillPool(const std::vector<CardDisplayData>& rows);
    void ShowRows(const std::vector<CardDisplayData>& rows, DeckOverviewOptions options);
    int32_t ShownCopies(const CardDisplayData& row) const;
    Ref<DeckCardSmall> CreateRow();
    void MakeRoomForCarriedCard();

    void ShowTooltipDeckCard(int32_t cardId, bool isPremium, Rectangle& row, bool isInstant);
    Routine RevealTooltipDeckCard(Ptr<Card> card, bool isPremium, Ref<Rectangle> row, bool isInstant);
    void HideTooltipDeckCard();

    Ref<ScrollView> _deckCardTilesScrollRect;
    float _previewDelay = 0.5f;
    // Templates may leave out all up to the gap. The costs pop up from the graph; without a graph they stay.
    Ref<DeckTile> _activeDeckTile;
    Ref<DeckMagicaCostsGraph> _magicaCostsGraph;
    Ref<DeckMagicaCostsWidget> _magicaCostsWidget;
    Ref<Label> _cardCountText;
    Ref<SceneObject> _emptyHint;
    // Opens among the rows where a carried card will lie.
    Ref<SceneObject> _gap;

    // The shown ones first, in their order.
    std::vector<Ref<DeckCardSmall>> _deckCardPool;
    // The card that the gap was last opened for; 0 = none.
    int32_t _carriedCard = 0;
    Ref<DeckCard> _tooltipDeckCard;
    float _tooltipWidth = 265;
    // The card and finish that are shown or on their way.
    std::pair<int32_t, bool> _previewed;
    RoutineHandle _previewCoroutine;
    LocalizedLanguage _lastLanguage = {};
    Event<int32_t, bool, bool> _onSmallCardPressedCallback;
};
