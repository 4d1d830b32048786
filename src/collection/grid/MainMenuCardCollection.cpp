#include "collection/grid/MainMenuCardCollection.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "cards/text/CardTextTags.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardBacks.h"
#include "collection/cards/CardDragging.h"
#include "collection/cards/CardFactory.h"
#include "collection/grid/CollectionFilterSearchText.h"
#include "config/GameManager.h"
#include "engine/draw/Screen.h"
#include "engine/input/Mouse.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/PointerHelpers.h"
#include "ui/controls/TooltipManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(CardGridSettings, cellSize, spacing, columnCount);
DESCRIBE(MainMenuCardCollection, CardHolder, _minCardGridSettings, _maxCardGridSettings, ButtonPreviousPage,
         ButtonNextPage, TextNoResults, ColorTabs, CardBacksToggle, MagicaCostFilter, RarityFilter, CardSetFilter,
         SoulSightFilter, SearchTextFilter);

namespace {

constexpr float GridCardCountAspectRatioCutoff_ = 16 / 9.0f;
constexpr int GridRowCount_ = 2;
constexpr int GridCardCountMax_ = 10;

// -1 for a card without attributes.
int TabIndexOf(const InventoryCardType& cardType) {
    const std::vector<ColorSubType>& colors = cardType.ColorSubTypes;
    if (colors.empty())
        return -1;
    return CollectionColorTabs::GetTabIndexFromColorSubtype(
        colors.size() > 1 ? CollectionColorTabs::ColorMultiAttributeType_ : colors.front());
}

struct SortedCard {
    Ptr<InventoryCardType> Type;
    std::vector<Ptr<Card>> Faces;
    int32_t Cost;
    std::string Name;
};

// A double card stands where its first half would, if that is cheaper.
SortedCard ForSorting(const Ptr<InventoryCardType>& type, const Ptr<Card>& card) {
    auto costOf = [](const Ptr<Card>& face) { return face->GetIntegerAttribute(AttributeType::ManaCost); };
    std::vector<Ptr<Card>> faces = UIDeckUtils::HalvesOf(*card);
    Ptr<Card> key = !faces.empty() && costOf(faces.front()) < costOf(card) ? faces.front() : card;
    faces.insert(faces.begin(), card);
    return {type, std::move(faces), costOf(key), DynamicTextUtilities::GetCardName(*key)};
}

bool IsMultiColorCardAllowedInDeck(const InventoryCardType& cardType, const InventoryDeck& deck) {
    auto added = std::ranges::count_if(cardType.ColorSubTypes, [&](ColorSubType color) {
        return color != ColorSubType::Neutral && !deck.HasColor(color);
    });
    bool opensThird = deck.triColorCount == 0 && cardType.ColorSubTypes.size() == 3;
    return added == 0 || added + UIDeckUtils::NonNeutralColorCount(deck) <= (opensThird ? 3 : 2);
}

bool IsAllowedByEvent(const InventoryCardType& cardType, const InventoryDeck& deck) {
    return !deck.eventDeckAllowedCardTypes || deck.eventDeckAllowedCardTypes->contains(cardType.BaseType().TypeHash);
}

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
    bool hasNewLanguage = _lastLanguage != LocalizationManager::CurrentLanguage() && !LocalizationManager::IsLoading();
    if (size != _lastScreenSize || hasNewLanguage) {
        _lastScreenSize = size;
        _lastLanguage = hasNewLanguage ? LocalizationManager::CurrentLanguage() : _lastLanguage;
        ApplyFilters();
        return UpdateVisibleCards();
    }
    if (_awaitsFilters && !IsPressedInARow()) {
        ApplyFilters();
        UpdateVisibleCards();
    }
    const float wheel = Mouse::Wheel().y;
    if (wheel != 0 && CardHolder->GetComponent<SimplePointerEnterExitHandler>()->IsPointerOverElement() &&
        !CardDragManager::IsDragging())
        TurnPage(wheel > 0 ? -1 : 1);
}

// --- Loading ---

void MainMenuCardCollection::SetData() {
    SortIntoTabs(*UIDeckUtils::ReadyInventory());
    CreateWidgets();
    _lastScreenSize = {Screen::Width(), Screen::Height()};
    _lastLanguage = LocalizationManager::CurrentLanguage();
    StartRoutine(PrepareSearch());
}

void MainMenuCardCollection::SortIntoTabs(const Inventory& inventory) {
    std::array<std::vector<SortedCard>, CollectionColorTabs::TabCount> tabs;
    for (const Ptr<InventoryCardType>& type : inventory.InventoryDescription()->cardTypes) {
        Ptr<Card> card = GameManager::Instance().GetCard(type->TypeHash);
        if (int tab = TabIndexOf(*type); card && tab >= 0) {
            tabs[tab].push_back(ForSorting(type, card));
        } else if (card) {
            Log::Warning(Format("Failed to add card \"{0}\" to a color collection because it has {1} color types",
                                type->TypeName, type->ColorSubTypes.size()));
        }
    }
    auto isBefore = [language = LocalizationManager::CurrentLanguageCode()](const SortedCard& a, const SortedCard& b) {
        if (a.Cost != b.Cost)
            return a.Cost < b.Cost;
        int order = Text::Compare(a.Name, b.Name, language);
        return order != 0 ? order < 0 : b.Type->AlternateOfCardTypeHash == a.Type->TypeHash;
    };
    for (size_t tab = 0; tab < tabs.size(); tab++) {
        StableSort(tabs[tab], isBefore);
        std::vector<Entry>& entries = _cardColorCollections[tab].Entries;
        for (const SortedCard& card : tabs[tab]) {
            if (!card.Faces.front()->IsPremiumOnly)
                entries.push_back({card.Type->TypeHash, false, card.Faces});
            entries.push_back({card.Type->TypeHash, true, card.Faces});
        }
    }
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

Routine MainMenuCardCollection::PrepareSearch() {
    constexpr int EntriesEachFrame = 100;
    int count = 0;
    for (const CardColorCollection& tab : _cardColorCollections) {
        for (const Entry& entry : tab.Entries) {
            if (count++ % EntriesEachFrame == 0)
                co_await NextFrame();
            SearchTextFilter->Prepare(*entry.Faces.front());
        }
    }
}

// --- Modes ---

Ptr<InventoryDeck> MainMenuCardCollection::EditedDeck() const {
    return _contentState == CollectionContentState::DeckCards ? UIDeckUtils::FindDeck(_editDeckId) : nullptr;
}

void MainMenuCardCollection::RefreshDeckCardContexts(int64_t editDeckId) {
    using enum CollectionContentState;
    const bool isSameDeck = std::exchange(_editDeckId, editDeckId) == editDeckId;
    if (!IsReady())
        return;
    Ptr<InventoryDeck> deck = UIDeckUtils::FindDeck(editDeckId);
    if (deck && _contentState == CardBacks)
        ColorTabs->GoToDefaultVisibleTab();
    if (bool(deck) != (_contentState == DeckCards)) {
        _contentState = deck ? DeckCards : CollectionCards;
        ClearAllFilters();
    }
    Ptr<EventDescriptionStruct> event = UIDeckUtils::IsEventDeckRelevant(deck) ? UIDeckUtils::CurrentEvent() : nullptr;
    for (const auto& filter : Filters())
        filter->UpdateEventVisibility(event.Get());
    // A deck's first card decides which others fit. While the player presses in a row, all cards stay in their places,
    // so that no press hits another card than the one that was seen there.
    _awaitsFilters = deck && isSameDeck && IsPressedInARow();
    if (!_awaitsFilters)
        ApplyFilters();
    UpdateVisibleCards();
}

void MainMenuCardCollection::SetToDefaultView() {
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
    _contentState = CollectionContentState::CollectionCards;
    CardBacksToggle->SetInteractable(true);
    CardBacksToggle->SetOnSilently(false);
    for (const auto& widget : _deckCards)
        widget->ShowCardFront();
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
        _paginationIndex = 0;
        return;
    }
    if (_contentState == CollectionContentState::CardBacks)
        ColorTabs->OnCardbackDeselected();
    _paginationIndex = 0;
    ApplyFilters();
    UpdateVisibleCards();
}

void MainMenuCardCollection::ApplyFilters() {
    _awaitsFilters = false;
    if (!UIDeckUtils::ReadyInventory())
        return;
    for (int tab = 0; tab < CollectionColorTabs::TabCount; tab++)
        ApplyFilters(tab, EditedDeck());
}

void MainMenuCardCollection::ApplyFilters(int tabIndex, const Ptr<InventoryDeck>& deck) {
    CardColorCollection& tab = _cardColorCollections[tabIndex];
    tab.Passing.clear();
    ColorSubType color = CollectionColorTabs::ColorOrder_[tabIndex];
    bool isMulti = color == CollectionColorTabs::ColorMultiAttributeType_;
    if (deck && !isMulti && std::ranges::count(deck->GetValidColorSubTypes(), color) == 0)
        return ColorTabs->ShowTab(tabIndex, false, 0);

    const Inventory& inventory = *UIDeckUtils::ReadyInventory();
    bool isEventDeck = UIDeckUtils::IsEventDeckRelevant(deck);
    bool allowsUnowned = UIDeckUtils::AllowDeckUnownedCards(deck);
    int newCount = 0;
    for (const Entry& entry : tab.Entries) {
        Ptr<InventoryCardType> type = inventory.FindCardType(entry.CardId);
        if (!type || (isEventDeck && !IsAllowedByEvent(*type, *deck)) ||
            (deck && isMulti && !IsMultiColorCardAllowedInDeck(*type, *deck)) ||
            !IsCardVisibleInFilter(entry, *type, allowsUnowned))
            continue;
        tab.Passing.push_back(&entry);
        newCount += UIDeckUtils::IsCardTypeOwnedAndNew(*type, entry.IsPremium);
    }
    ColorTabs->ShowTab(tabIndex, !tab.Passing.empty(), newCount);
}

// A double card may pass each filter by another of its faces.
bool MainMenuCardCollection::IsCardVisibleInFilter(const Entry& entry, const InventoryCardType& cardType,
                                                   bool allowsUnowned) const {
    return std::ranges::all_of(Filters(), [&](const Ref<CollectionFilter>& filter) {
        return std::ranges::any_of(entry.Faces, [&](const Ptr<Card>& face) {
            return filter->IsCardVisibleInFilter({*face, cardType, entry.IsPremium, allowsUnowned});
        });
    });
}

void MainMenuCardCollection::OnCraftingSoulTrapExtrasUpdated() {
    SoulSightFilter->UpdateSoulTrapExtrasInteractability();
}

// --- Pages ---

void MainMenuCardCollection::ApplyGridSettings() {
    bool isNarrow = float(Screen::Width()) / float(Screen::Height()) < GridCardCountAspectRatioCutoff_;
    CardGridSettings settings = isNarrow ? _minCardGridSettings : _maxCardGridSettings;
    if (isNarrow) {
        // The wider the screen, the less height is left between the bars. The shelves keep their width.
        constexpr float HeightOfBars = 300;
        const float height = (Rectangle::Of(*this).Height() - HeightOfBars) / GridRowCount_ - settings.spacing.y / 2;
        const Vector2 cellSize = settings.cellSize * std::min(1.0f, height / settings.cellSize.y);
        const auto columns = float(settings.columnCount);
        settings.spacing.x += (settings.cellSize.x - cellSize.x) * columns / (columns - 1);
        settings.cellSize = cellSize;
    }
    CardHolder->SetCellSize(settings.cellSize);
    CardHolder->SetSpacing(settings.spacing);
    CardHolder->SetConstraintCount(std::min(settings.columnCount, GridCardCountMax_ / GridRowCount_));

    // A page that is not full keeps the places of a full one.
    Vector2 cells(CardHolder->ConstraintCount(), GridRowCount_);
    Rectangle::Of(*CardHolder).SetSize((settings.cellSize + settings.spacing).ScaledBy(cells) - settings.spacing);
}

int MainMenuCardCollection::CardsPerPage() const {
    return CardHolder->ConstraintCount() * GridRowCount_;
}

bool MainMenuCardCollection::MoveToTabWithCards() {
    if (!_cardColorCollections[ColorTabs->CurrentTabIndex()].Passing.empty())
        return false;
    auto other = std::ranges::find_if(_cardColorCollections, [](const auto& tab) { return !tab.Passing.empty(); });
    if (other == _cardColorCollections.end())
        return false;
    ColorTabs->OpenTab(int(other - _cardColorCollections.begin()));
    return true;
}

void MainMenuCardCollection::UpdateVisibleCards() {
    bool showsBacks = _contentState == CollectionContentState::CardBacks;
    if (!Object().IsActive() || !UIDeckUtils::ReadyInventory() || (!showsBacks && MoveToTabWithCards()))
        return;
    ApplyGridSettings();
    const std::vector<const Entry*>& cards = _cardColorCollections[ColorTabs->CurrentTabIndex()].Passing;
    std::vector<CardBacks::Entry> backs = showsBacks ? CardBacks::List() : std::vector<CardBacks::Entry>();
    size_t count = showsBacks ? backs.size() : cards.size();
    _lastPage = LastPageOf(count);
    _paginationIndex = std::min(_paginationIndex, _lastPage);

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
    ButtonPreviousPage->Object().SetActive(_paginationIndex > 0 || (!showsBacks && ColorTabs->IsPreviousTabVisible()));
    ButtonNextPage->Object().SetActive(_paginationIndex < _lastPage || (!showsBacks && ColorTabs->IsNextTabVisible()));
    TextNoResults->SetActive(count == 0);
    TooltipManager::Instance()->HideTooltip();
    DeckCard::HideHangers();
    LoadPicturesBeside();
}

auto MainMenuCardCollection::PageBeside(int step) const -> std::span<const Entry* const> {
    int tab = ColorTabs->CurrentTabIndex(), page = _paginationIndex + step;
    const bool isInTab = page >= 0 && page <= _lastPage;
    if (!isInTab)
        tab = ColorTabs->FindVisibleTab(tab, step);
    if (tab < 0)
        return {};
    const std::span<const Entry* const> cards = _cardColorCollections[tab].Passing;
    if (!isInTab)
        page = step > 0 ? 0 : LastPageOf(cards.size());
    const size_t first = std::min(cards.size(), size_t(page) * CardsPerPage());
    return cards.subspan(first, std::min<size_t>(CardsPerPage(), cards.size() - first));
}

// Loads the pictures of the pages before and after this one, so that they are there when the player turns.
void MainMenuCardCollection::LoadPicturesBeside() {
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
    for (int i = 0; i < CardsPerPage(); i++)
        _deckCards[i]->TurnIntoView(SecondsBetweenColumns * float(i % CardHolder->ConstraintCount()));
}

void MainMenuCardCollection::TurnPage(int step) {
    const int page = _paginationIndex + step;
    if (page >= 0 && page <= _lastPage) {
        _paginationIndex = page;
        UpdateVisibleCards();
        TurnCards();
    } else if (_contentState != CollectionContentState::CardBacks) {
        step > 0 ? ColorTabs->TryGoToNextVisibleTab() : ColorTabs->TryGoToPreviousVisibleTab();
    }
}

void MainMenuCardCollection::HandleColorTabChanged(bool isTabIndexIncreased, bool isTabChangedFromClick) {
    LeaveCardBackView();
    size_t count = _cardColorCollections[ColorTabs->CurrentTabIndex()].Passing.size();
    _paginationIndex = isTabIndexIncreased || isTabChangedFromClick ? 0 : LastPageOf(count);
    UpdateVisibleCards();
    TurnCards();
}

// --- Single cards ---

bool MainMenuCardCollection::IsPressedInARow() const {
    constexpr double SecondsToRest = 1;
    return _pressedCard && Pointer::SecondsWatched() - _lastPress < SecondsToRest &&
           (SettingsManager::Instance()->UseTouchInput() || _pressedCard->IsPointerOver());
}

void MainMenuCardCollection::HandleCardPressed(DeckCard& widget, bool isRightClick) {
    _pressedCard = &widget;
    _lastPress = Pointer::SecondsWatched();
    if (_contentState == CollectionContentState::CardBacks)
        OnCardBackPressed(std::string(widget.GetCardBackItemKey()));
    else
        OnDeckCardPressed(widget.GetCardId(), widget.GetPressedCardId(), widget.IsPremium(), isRightClick);
}

Ref<DeckCard> MainMenuCardCollection::GetVisibleCard(int32_t cardId, bool isPremium) const {
    return Lists::FindIf(_deckCards, [&](const Ref<DeckCard>& widget) {
        return widget->Object().IsActive() && widget->GetCardId() == cardId && widget->IsPremium() == isPremium;
    });
}

void MainMenuCardCollection::OnCardTypeMarkSeen(int32_t cardId, bool isPremium) {
    if (Ref<DeckCard> widget = GetVisibleCard(cardId, isPremium)) {
        widget->ToggleNewIndicator(false);
        ColorTabs->DecrementNewColorCount(ColorTabs->CurrentTabIndex());
    }
}
