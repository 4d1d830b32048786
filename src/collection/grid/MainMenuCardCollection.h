#pragma once

#include <memory>

#include "assets/CardPictures.h"
#include "collection/cards/DeckCard.h"
#include "collection/grid/FilteredCards.h"
#include "services/core/LocalizedLanguage.h"

class CollectionFilter;
class CollectionFilterSearchText;
class CollectionFilterSoulSight;

struct CardGridSettings {
    DESCRIBED(CardGridSettings)

    Vector2 cellSize;
    Vector2 spacing;
    // At most 5.
    int32_t columnCount = 3;
};

// The player's cards in pages, one attribute at a time and as far as the filters let them through; or the card backs.
class MainMenuCardCollection : public Component {
    DESCRIBED(MainMenuCardCollection, Component)

public:
    // The whole card, the half that was pressed, whether it is premium, and whether the press was a secondary one.
    Event<int32_t, int32_t, bool, bool> OnDeckCardPressed;
    Event<> OnDeckCardPressStopped;
    Event<int32_t, bool> OnCardHovered;
    Event<const std::string&> OnCardBackPressed;
    Event<> OnSoulTrapPressed;

    // To be run when the inventory is ready: sorts the cards into their tabs. If it was broken off, it begins anew.
    Routine SetData();
    bool IsReady() const { return !_deckCards.empty(); }

    // Shows the counts anew, for that deck or for none.
    void RefreshDeckCardContexts(int64_t editDeckId);
    void SetToDefaultView();
    void ToggleVisibility(bool isVisible) { Object().SetActive(isVisible); }
    void SetCardBackToggleVisibility(bool isVisible);

    void OnCardBackSelected() { UpdateVisibleCards(); }
    void OnCardTypeMarkSeen(int32_t cardId, bool isPremium);
    void OnCraftingSoulTrapExtrasUpdated();

    // None when the page does not show it.
    Ref<DeckCard> GetVisibleCard(int32_t cardId, bool isPremium) const;

private:
    enum class CollectionContentState { CollectionCards, DeckCards, CardBacks };
    using Entry = FilteredCards::Entry;

    void Created() override;
    void Enabled() override;
    void Disabled() override { _picturesBeside.reset(); }
    void EachFrame() override;

    void CreateWidgets();
    Routine PrepareSearch();
    std::array<Ref<CollectionFilter>, 5> Filters() const;
    void ClearAllFilters();
    Ptr<InventoryDeck> EditedDeck() const;

    void ApplyFilters();
    // What may be seen on that tab.
    std::span<const Entry* const> CardsOf(int tab) const { return _cards.All()[tab].Passing; }

    void UpdateVisibleCards();
    void ApplyGridSettings();
    // True when it has opened another tab, and so drawn the page.
    bool MoveToTabWithCards();
    void ShowCard(DeckCard& widget, const Entry& entry) const;
    int CardsPerPage() const;
    int LastPageOf(size_t count) const { return std::max(0, int(count) - 1) / CardsPerPage(); }
    // What TurnPage would show.
    std::span<const Entry* const> PageBeside(int step) const;
    void LoadPicturesBeside();

    // Turns the cards of a new page over, column by column, so that the player notices them.
    void TurnCards();
    // Shows the next or the previous page, perhaps of another tab.
    void TurnPage(int step);
    void HandleColorTabChanged(bool isTabIndexIncreased, bool isTabChangedFromClick);
    void HandleFilterChanged();
    void HandleCardBacksToggled(bool isOn);
    void LeaveCardBackView();
    void HandleCardPressed(DeckCard& widget, bool isRightClick);

    Ref<Grid> CardHolder;
    // For screens narrower than 16:9, and for all others.
    CardGridSettings _minCardGridSettings;
    CardGridSettings _maxCardGridSettings;
    Ref<Button> ButtonPreviousPage;
    Ref<Button> ButtonNextPage;
    Ref<SceneObject> TextNoResults;
    Ref<CollectionColorTabs> ColorTabs;
    Ref<Toggle> CardBacksToggle;
    Ref<CollectionFilter> MagicaCostFilter;
    Ref<CollectionFilter> RarityFilter;
    Ref<CollectionFilter> CardSetFilter;
    Ref<CollectionFilterSoulSight> SoulSightFilter;
    Ref<CollectionFilterSearchText> SearchTextFilter;

    FilteredCards _cards;
    std::vector<Ref<DeckCard>> _deckCards;
    CollectionContentState _contentState = CollectionContentState::CollectionCards;
    int64_t _editDeckId = 0;
    int _paginationIndex = 0;
    int _lastPage = 0;
    std::unique_ptr<CardPictures> _picturesBeside;
    // While all filters are being cleared, none of them draws the page; that happens once afterwards.
    bool _isClearingFilters = false;
    std::pair<int, int> _lastScreenSize;
    LocalizedLanguage _lastLanguage = {};
};
