/*
 * Draws one page of cards or card backs onto ten reused widgets. Changes of filter or deck pass
 * through ApplyFilters, which works out what each tab may show, and then UpdateVisibleCards, which
 * cuts out the page; turning a page within a tab needs only the second. Moving to another tab
 * comes back through HandleColorTabChanged, which picks the page and draws it. SetData has to
 * finish first, since the widgets exist only from then on. _contentState decides whether the
 * edited deck limits the cards or card backs take their place.
 */
#include "collection/grid/MainMenuCardCollection.h"

#include "base/Lists.h"
#include "base/Log.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardBacks.h"
#include "collection/cards/CardDragging.h"
#include "collection/cards/CardFactory.h"
#include "collection/grid/CollectionFilterSearchText.h"
#include "engine/draw/Screen.h"
#include "engine/input/Mouse.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Selection.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/SimplePointerEnterExitHandler.h"
#include "ui/controls/TooltipManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

DESCRIBE(CardGridSettings, cellSize, spacing, columnCount);
DESCRIBE(MainMenuCardCollection, CardHolder, _minCardGridSettings, _maxCardGridSettings, ButtonPreviousPage,
         ButtonNextPage, TextNoResults, ColorTabs, CardBacksToggle, MagicaCostFilter, RarityFilter, CardSetFilter,
         SoulSightFilter, SearchTextFilter);

namespace {

// Screens of exactly 16:9 are not narrow: 1920 by 1080 takes the wide settings, 1024 by 768, at
// 1.33, the narrow ones.
constexpr float GridCardCountAspectRatioCutoff_ = 16 / 9.0f;
constexpr int GridRowCount_ = 2;
constexpr int GridCardCountMax_ = 10;

}  // namespace

void MainMenuCardCollection::Created() {
    for (auto [button, step] : {std::pair{ButtonPreviousPage, -1}, std::pair{ButtonNextPage, 1}}) {
        button->OnClick.Add(this, [this, step] {
            Selection::Clear();
            TurnPage(step);
        });
    }
    for (const auto& filter : Filters())
        filter->OnFilterChanged.Add(this, &MainMenuCardCollection::HandleFilterChanged);
    SoulSightFilter->OnSoulTrapPressed.Add(this, [this] { OnSoulTrapPressed(); });
    ColorTabs->OnColorTabChanged.Add(this, &MainMenuCardCollection::HandleColorTabChanged);
    CardBacksToggle->OnValueChanged.Add(this, &MainMenuCardCollection::HandleCardBacksToggled);
}

void MainMenuCardCollection::Enabled() {
    if (IsReady())
        StartRoutine(PrepareSearch());
}

void MainMenuCardCollection::EachFrame() {
    if (!IsReady())
        return;
    std::pair size{Screen::Width(), Screen::Height()};
    // A new language counts only once loading has ended. Until then _lastLanguage keeps the old
    // value, so that a resize during loading does not swallow the change.
    bool hasNewLanguage = _lastLanguage != LocalizationManager::CurrentLanguage() && !LocalizationManager::IsLoading();
    if (size != _lastScreenSize || hasNewLanguage) {
        _lastScreenSize = size;
        _lastLanguage = hasNewLanguage ? LocalizationManager::CurrentLanguage() : _lastLanguage;
        ApplyFilters();
        return UpdateVisibleCards();
    }
    const float wheel = Mouse::Wheel().y;
    if (wheel != 0 && CardHolder->GetComponent<SimplePointerEnterExitHandler>()->IsPointerOverElement())
        TurnPage(wheel > 0 ? -1 : 1);
}

// --- Loading ---

Routine MainMenuCardCollection::SetData() {
    // The order matters: the widgets make IsReady true, so the cards must be sorted by then. Size
    // and language are noted so that EachFrame sees no change at once. No page is drawn here;
    // RefreshDeckCardContexts does that.
    co_await _cards.SortIntoTabs(UIDeckUtils::ReadyInventory()->InventoryDescription()->cardTypes);
    CreateWidgets();
    _lastScreenSize = {Screen::Width(), Screen::Height()};
    _lastLanguage = LocalizationManager::CurrentLanguage();
    StartRoutine(PrepareSearch());
}

void MainMenuCardCollection::CreateWidgets() {
    for (int i = 0; i < GridCardCountMax_; i++) {
        Ref<DeckCard> widget = CardFactory::Instance()->CloneDeckCard(&CardHolder->Object());
        widget->DisableHangers = PlatformUtils::IsMobilePlatform();
        widget->GetComponent<DraggableCard>()->SetEnabled(true);
        widget->OnPress.Add(this, &MainMenuCardCollection::HandleCardPressed);
        widget->OnPressStop.Add(this, [this] { OnDeckCardPressStopped(); });
        widget->OnHover.Add(this, [this](int32_t cardId, int32_t, bool isPremium) {
            if (_contentState != CollectionContentState::CardBacks)
                OnCardHovered(cardId, isPremium);
        });
        _deckCards.push_back(widget);
    }
}

// Waits before entries 0, 100, 200 and so on, thus also before the first. References into the
// sorted lists are held across frames, so SortIntoTabs must not run meanwhile.
Routine MainMenuCardCollection::PrepareSearch() {
    constexpr int EntriesEachFrame = 100;
    int count = 0;
    for (const FilteredCards::CardColorCollection& tab : _cards.All()) {
        for (const Entry& entry : tab.Entries) {
            if (count++ % EntriesEachFrame == 0)
                co_await NextFrame();
            SearchTextFilter->Prepare(*entry.Faces.front());
        }
    }
}

// --- Modes ---

Ptr<InventoryDeck> MainMenuCardCollection::EditedDeck() const {
    // In the card back view this is null even with a deck open, so the deck then limits nothing.
    return _contentState == CollectionContentState::DeckCards ? UIDeckUtils::FindDeck(_editDeckId) : nullptr;
}

void MainMenuCardCollection::RefreshDeckCardContexts(int64_t editDeckId) {
    using enum CollectionContentState;
    // Kept even when the method returns early, because LeaveCardBackView looks the deck up by this
    // id later.
    _editDeckId = editDeckId;
    if (!IsReady()) {
        return Log::Warning(
            "MainMenuCardCollection.RefreshDeckCardContexts() called, but not ready yet. Still running SetData()");
    }
    if (_contentState == CardBacks)
        return UpdateVisibleCards();
    Ptr<InventoryDeck> deck = UIDeckUtils::FindDeck(editDeckId);
    // Filters are cleared only on a change between deck and no deck; going from one deck to
    // another keeps them.
    if (bool(deck) != (_contentState == DeckCards)) {
        _contentState = deck ? DeckCards : CollectionCards;
        ClearAllFilters();
    }
    // Null for anything but an event deck, which brings back choices that an earlier event had
    // hidden.
    Ptr<EventDescriptionStruct> event = UIDeckUtils::IsEventDeckRelevant(deck) ? UIDeckUtils::CurrentEvent() : nullptr;
    for (const auto& filter : Filters())
        filter->UpdateEventVisibility(event.Get());
    ApplyFilters();
    UpdateVisibleCards();
}

void MainMenuCardCollection::SetToDefaultView() {
    // LeaveCardBackView may set the state to DeckCards, so it has to come before the next line.
    // The default tab is looked for last, when ApplyFilters has settled which tabs have cards.
    LeaveCardBackView();
    _contentState = CollectionContentState::CollectionCards;
    ClearAllFilters();
    ApplyFilters();
    ColorTabs->GoToDefaultVisibleTab();
}

void MainMenuCardCollection::SetCardBackToggleVisibility(bool isVisible) {
    CardBacksToggle->Object().SetActive(isVisible);
}

void MainMenuCardCollection::HandleCardBacksToggled(bool isOn) {
    if (!isOn)
        return ColorTabs->OnCardbackDeselected();
    if (_contentState == CollectionContentState::DeckCards) {
        CardBacksToggle->SetOnSilently(false);
        return Log::Warning("Trying to activate Card back editor while deck editor is activew. Not allowed!");
    }
    ClearAllFilters();
    ApplyFilters();
    ColorTabs->OnCardbackSelected();
    CardBacksToggle->SetInteractable(false);
    _contentState = CollectionContentState::CardBacks;
    _paginationIndex = 0;
    UpdateVisibleCards();
}

void MainMenuCardCollection::LeaveCardBackView() {
    if (_contentState != CollectionContentState::CardBacks)
        return;
    // A deck may have been opened meanwhile.
    _contentState = UIDeckUtils::FindDeck(_editDeckId) ? CollectionContentState::DeckCards
                                                       : CollectionContentState::CollectionCards;
    CardBacksToggle->SetInteractable(true);
    CardBacksToggle->SetOnSilently(false);
    for (const auto& widget : _deckCards)
        widget->ShowCardFront();
    ApplyFilters();
}

// --- Filters ---

// In the order in which cards are checked, the quickest filter first.
std::array<Ref<CollectionFilter>, 5> MainMenuCardCollection::Filters() const {
    return {SoulSightFilter, RarityFilter, MagicaCostFilter, CardSetFilter, SearchTextFilter};
}

void MainMenuCardCollection::ClearAllFilters() {
    _isClearingFilters = true;
    for (const auto& filter : Filters())
        filter->SetToDefault();
    _isClearingFilters = false;
}

void MainMenuCardCollection::HandleFilterChanged() {
    if (_isClearingFilters) {
        // The page is reset even now, since ClearAllFilters does not do it; drawing is left to
        // whoever called that.
        _paginationIndex = 0;
        return;
    }
    if (_contentState == CollectionContentState::CardBacks)
        ColorTabs->OnCardbackDeselected();
    _paginationIndex = 0;
    ApplyFilters();
    UpdateVisibleCards();
}

// Refreshes results and tabs but draws no page, so UpdateVisibleCards has to follow where the page
// is on show. Without an inventory the last results stay.
void MainMenuCardCollection::ApplyFilters() {
    if (!UIDeckUtils::ReadyInventory())
        return;
    _cards.Apply(Filters(), EditedDeck());
    for (int tab = 0; tab < CollectionColorTabs::TabCount; tab++)
        ColorTabs->ShowTab(tab, !CardsOf(tab).empty(), _cards.All()[tab].NewCount);
}

void MainMenuCardCollection::OnCraftingSoulTrapExtrasUpdated() {
    SoulSightFilter->UpdateSoulTrapExtrasInteractability();
}

// --- Pages ---

void MainMenuCardCollection::ApplyGridSettings() {
    bool isNarrow = float(Screen::Width()) / float(Screen::Height()) < GridCardCountAspectRatioCutoff_;
    const CardGridSettings& settings = isNarrow ? _minCardGridSettings : _maxCardGridSettings;
    CardHolder->SetCellSize(settings.cellSize);
    CardHolder->SetSpacing(settings.spacing);
    CardHolder->SetConstraintCount(std::min(settings.columnCount, GridCardCountMax_ / GridRowCount_));

    // A page that is not full keeps the places of a full one.
    Vector2 cells(CardHolder->ConstraintCount(), GridRowCount_);
    // Five columns have four gaps, so one spacing is taken off: with cells 100 wide and 10 apart,
    // 5 * 110 - 10 = 540.
    Rectangle::Of(*CardHolder).SetSize((settings.cellSize + settings.spacing).ScaledBy(cells) - settings.spacing);
}

int MainMenuCardCollection::CardsPerPage() const {
    return CardHolder->ConstraintCount() * GridRowCount_;
}

// Helps when, say, a search finds only cards of another attribute. If all tabs are empty it stays,
// so that the page can say so.
bool MainMenuCardCollection::MoveToTabWithCards() {
    if (!CardsOf(ColorTabs->CurrentTabIndex()).empty())
        return false;
    auto other = std::ranges::find_if(_cards.All(), [](const auto& tab) { return !tab.Passing.empty(); });
    if (other == _cards.All().end())
        return false;
    ColorTabs->TryGoToTabAtIndex(int(other - _cards.All().begin()));
    return true;
}

void MainMenuCardCollection::UpdateVisibleCards() {
    bool showsBacks = _contentState == CollectionContentState::CardBacks;
    if (!Object().IsActive() || !UIDeckUtils::ReadyInventory() || (!showsBacks && MoveToTabWithCards()))
        return;
    // Has to come before LastPageOf and CardsPerPage, which read the column count it sets.
    ApplyGridSettings();
    const std::span<const Entry* const> cards = CardsOf(ColorTabs->CurrentTabIndex());
    std::vector<CardBacks::Entry> backs = showsBacks ? CardBacks::List() : std::vector<CardBacks::Entry>();
    size_t count = showsBacks ? backs.size() : cards.size();
    // At 10 a page, 23 cards give (23 - 1) / 10 = page 2 as the last, 20 give page 1 and none give
    // page 0. The page is then clamped, as a filter may have left fewer.
    _lastPage = LastPageOf(count);
    _paginationIndex = std::min(_paginationIndex, _lastPage);

    // All ten are visited, so that with three columns, thus six cards a page, widgets 6 to 9 are
    // hidden.
    for (int i = 0; i < GridCardCountMax_; i++) {
        DeckCard& widget = *_deckCards[i];
        size_t index = _paginationIndex * CardsPerPage() + i;
        bool isShown = i < CardsPerPage() && index < count;
        widget.ToggleDisplay(isShown);
        widget.GetComponent<DraggableCard>()->ToggleDragability(false);
        if (isShown && showsBacks)
            widget.ShowCardBack(backs[index].Key, backs[index].IsSelected, backs[index].IsLocked);
        else if (isShown)
            ShowCard(widget, *cards[index]);
    }
    // At the first or last page a button stays as long as a neighbouring tab can be opened; card
    // backs have no neighbours.
    ButtonPreviousPage->Object().SetActive(_paginationIndex > 0 || (!showsBacks && ColorTabs->IsPreviousTabVisible()));
    ButtonNextPage->Object().SetActive(_paginationIndex < _lastPage || (!showsBacks && ColorTabs->IsNextTabVisible()));
    TextNoResults->SetActive(count == 0);
    TextNoResults->GetComponentInChildren<LocalizeScrivenTelvo>(Inactive::Include)
        ->SetKey(SoulSightFilter->ShowsUnowned() ? "collection.noResultsAtAll" : "collection.noResults");
    TooltipManager::Instance()->HideTooltip();
    DeckCard::HideHangers();
    LoadPicturesBeside();
}

auto MainMenuCardCollection::PageBeside(int step) const -> std::span<const Entry* const> {
    int tab = ColorTabs->CurrentTabIndex(), page = _paginationIndex + step;
    const bool isInTab = page >= 0 && page <= _lastPage;
    // Past either end the neighbouring visible tab takes over, entered at its first page going on
    // and its last going back, as HandleColorTabChanged does.
    if (!isInTab)
        tab = ColorTabs->FindVisibleTab(tab, step);
    if (tab < 0)
        return {};
    const std::span<const Entry* const> cards = CardsOf(tab);
    if (!isInTab)
        page = step > 0 ? 0 : LastPageOf(cards.size());
    // Going back into a tab of 12 cards at 10 a page gives page 1, first = 10 and min(10, 2) = 2
    // entries.
    const size_t first = std::min(cards.size(), size_t(page) * CardsPerPage());
    return cards.subspan(first, std::min<size_t>(CardsPerPage(), cards.size() - first));
}

// Loads the pictures of the pages before and after this one, so that they are there when the player turns.
void MainMenuCardCollection::LoadPicturesBeside() {
    // Filled before the old set is destroyed, so a picture wanted by both has a holder throughout.
    // In the card back view it stays empty and merely replaces the old one.
    auto pictures = std::make_unique<CardPictures>();
    for (int step : {1, -1}) {
        if (_contentState == CollectionContentState::CardBacks)
            continue;
        for (const Entry* entry : PageBeside(step)) {
            for (const Ptr<Card>& face : entry->Faces)
                pictures->Load(*face, entry->IsPremium);
        }
    }
    _picturesBeside = std::move(pictures);
}

void MainMenuCardCollection::ShowCard(DeckCard& widget, const Entry& entry) const {
    const Inventory& inventory = *UIDeckUtils::ReadyInventory();
    Ptr<InventoryDeck> deck = EditedDeck();
    DeckCardContextHandler::SetContext(widget, entry.Faces.front(), deck, inventory, entry.IsPremium);
    Ptr<InventoryCardType> type = inventory.FindCardType(entry.CardId);
    if (!type)
        return;
    widget.ToggleNewIndicator(UIDeckUtils::IsCardTypeOwnedAndNew(*type, entry.IsPremium));
    bool needsOwnCopy = entry.IsPremium || !UIDeckUtils::AllowDeckUnownedCards(deck);
    widget.GetComponent<DraggableCard>()->ToggleDragability(
        deck && deck->IsValidAddition(*type, {.isPremium = entry.IsPremium, .noGhosting = needsOwnCopy}));
}

void MainMenuCardCollection::TurnCards() {
    constexpr float SecondsBetweenColumns = 0.05f;
    // Cards of one column share a delay: with five columns, card 7 is in column 2 and waits 0.1
    // seconds.
    for (int i = 0; i < CardsPerPage(); i++)
        _deckCards[i]->TurnIntoView(SecondsBetweenColumns * float(i % CardHolder->ConstraintCount()));
}

void MainMenuCardCollection::TurnPage(int step) {
    const int page = _paginationIndex + step;
    // _lastPage dates from the last UpdateVisibleCards. Beyond it, the tab change does the
    // drawing; card backs simply end there.
    if (page >= 0 && page <= _lastPage) {
        _paginationIndex = page;
        UpdateVisibleCards();
        TurnCards();
    } else if (_contentState != CollectionContentState::CardBacks) {
        step > 0 ? ColorTabs->TryGoToNextVisibleTab() : ColorTabs->TryGoToPreviousVisibleTab();
    }
}

void MainMenuCardCollection::HandleColorTabChanged(bool isTabIndexIncreased, bool isTabChangedFromClick) {
    // Comes first, because it filters anew and so may change the count. Turning back opens the
    // last page, so that the player reads on without a gap; a click on a tab opens the first.
    LeaveCardBackView();
    size_t count = CardsOf(ColorTabs->CurrentTabIndex()).size();
    _paginationIndex = isTabIndexIncreased || isTabChangedFromClick ? 0 : LastPageOf(count);
    UpdateVisibleCards();
    TurnCards();
}

// --- Single cards ---

void MainMenuCardCollection::HandleCardPressed(DeckCard& widget, bool isRightClick) {
    if (_contentState == CollectionContentState::CardBacks)
        OnCardBackPressed(std::string(widget.GetCardBackItemKey()));
    else
        OnDeckCardPressed(widget.GetCardId(), widget.GetPressedCardId(), widget.IsPremium(), isRightClick);
}

Ref<DeckCard> MainMenuCardCollection::GetVisibleCard(int32_t cardId, bool isPremium) const {
    return Lists::FindIf(_deckCards, [&](const Ref<DeckCard>& widget) {
        // A widget left unused on this page may still hold the id of an earlier one, so it must be
        // active to count.
        return widget->Object().IsActive() && widget->GetCardId() == cardId && widget->IsPremium() == isPremium;
    });
}

void MainMenuCardCollection::OnCardTypeMarkSeen(int32_t cardId, bool isPremium) {
    // The badge and count are corrected in place, without filtering anew. A visible card lies in
    // the current tab, so that is the one to count down.
    if (Ref<DeckCard> widget = GetVisibleCard(cardId, isPremium)) {
        widget->ToggleNewIndicator(false);
        ColorTabs->DecrementNewColorCount(ColorTabs->CurrentTabIndex());
    }
}
