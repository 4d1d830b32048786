/*
 * Shows a deck as a scrolling column of rows and keeps it in step with the deck, the language and
 * a card being carried. SetData turns the deck into sorted row data, ShowRows compares that with
 * the pool to see what has grown, and FillPool then hands the pooled widgets to the rows.
 * EachFrame opens the gap for a carried card by the same sorting rule. Hovering over or inspecting
 * a row starts a routine that shows one large card, made on first use and kept for later ones.
 */
#include "collection/decks/DeckCardsOverview.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "cards/Card3D.h"
#include "cards/text/CardTextTags.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardDragging.h"
#include "collection/cards/CardFactory.h"
#include "collection/decks/DeckMagicaCosts.h"
#include "config/GameManager.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/FlexGridLayoutGroup.h"
#include "ui/input/ScrollRectGamepadInput.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/WinManager.h"

DESCRIBE(DeckCardsOverview, _deckCardTilesScrollRect, _previewDelay, _activeDeckTile, _magicaCostsGraph,
         _magicaCostsWidget, _cardCountText, _emptyHint, _gap);

void DeckCardsOverview::Created() {
    _lastLanguage = LocalizationManager::CurrentLanguage();
    if (_activeDeckTile)
        _activeDeckTile->RemoveMarks();
    if (PlatformUtils::IsMobileLayout()) {
        // Two lines of a long name.
        constexpr float LeastHeight = 88;
        auto rows = _deckCardTilesScrollRect->Content()->GetComponent<FlexGridLayoutGroup>();
        rows->SetCellSize({rows->CellSize().x, std::max(rows->CellSize().y, LeastHeight)});
    }
    if (_magicaCostsGraph && _magicaCostsWidget) {
        _magicaCostsGraph->OnEntered.Add(this, [this] { _magicaCostsWidget->ToggleVisibility(true); });
        _magicaCostsGraph->OnClicked.Add(this, [this] { _magicaCostsWidget->ToggleVisibility(true); });
        _magicaCostsGraph->OnExited.Add(this, [this] { _magicaCostsWidget->ToggleVisibility(false); });
    }
}

void DeckCardsOverview::Destroyed() {
    // The preview card hangs on the canvas and not below this pane, so it wouldn't go away with
    // it.
    if (_tooltipDeckCard)
        SceneObject::Destroy(&_tooltipDeckCard->Object());
}

void DeckCardsOverview::EachFrame() {
    if (_gap)
        MakeRoomForCarriedCard();
    // While a new language loads, _lastLanguage keeps the old one, so the change is still noticed
    // on the first frame after loading.
    if (_lastLanguage == LocalizationManager::CurrentLanguage() || LocalizationManager::IsLoading())
        return;
    _lastLanguage = LocalizationManager::CurrentLanguage();
    for (const auto& row : _deckCardPool)
        row->UpdateNameText();
}

// SetData makes rows only while the pane is active, so a caller shows the pane first and then sets
// the deck.
void DeckCardsOverview::Show(float cardListTooltipWidth) {
    _deckCardTilesScrollRect->SetVerticalPosition(1);
    Object().SetActive(true);
    SetTooltipDeckCardWidth(cardListTooltipWidth);
}

void DeckCardsOverview::Hide() {
    if (_magicaCostsGraph && _magicaCostsWidget)
        _magicaCostsWidget->ToggleVisibility(false);
    Object().SetActive(false);
}

void DeckCardsOverview::SetGamepadForceSelection(bool forces) {
    if (auto input = _deckCardTilesScrollRect->GetComponent<ScrollRectGamepadInput>())
        input->SetForceChildSelection(forces);
}

void DeckCardsOverview::SetDeckSizeText(int32_t deckSize, int32_t minDeckSize) {
    if (!_cardCountText)
        return;
    _cardCountText->SetText(Format("{0:D2}/{1:D2}", deckSize, minDeckSize));
    constexpr Colour Red{1, 0, 0};
    _cardCountText->SetColour(deckSize < minDeckSize ? Red : Colour::White);
}

void DeckCardsOverview::SetData(const Ptr<InventoryDeck>& deck, int32_t minDeckSize, DeckOverviewOptions options) {
    SetDeckSizeText(UIDeckUtils::GetDeckPlayableCardCount(deck), minDeckSize);
    if (_magicaCostsGraph)
        _magicaCostsGraph->UpdateGraph(*deck);
    if (_magicaCostsWidget)
        _magicaCostsWidget->UpdateUI(*deck);
    if (!Object().IsActive())
        return;
    if (_activeDeckTile)
        _activeDeckTile->SetData(*deck);
    if (_emptyHint)
        _emptyHint->SetActive(deck->cards.empty() && options.AllowCardDrag);
    ShowRows(ListRows(*deck, options.IgnoreGhosting), options);
}

// --- Rows ---

namespace {

// Rows are sorted by cost, then by name. A double card goes by its first half.
struct PlaceInDeck {
    explicit PlaceInDeck(const Card& card) {
        const std::vector<Ptr<Card>> halves = UIDeckUtils::HalvesOf(card);
        const Card& first = halves.empty() ? card : *halves.front();
        Cost = first.GetIntegerAttribute(AttributeType::ManaCost);
        Name = DynamicTextUtilities::GetCardName(first);
    }

    bool IsBefore(const PlaceInDeck& other, const std::string& language) const {
        // Names count only between equal costs and are compared for the given language, so a card
        // of cost 2 comes before one of cost 3 whatever they are called.
        return Cost != other.Cost ? Cost < other.Cost : Text::Compare(Name, other.Name, language) < 0;
    }

    int32_t Cost;
    std::string Name;
};

struct Line {
    InventoryDeck::DeckCard Copies;
    Ptr<::Card> Card;
    PlaceInDeck Place;
};

std::vector<Line> SortedLines(const InventoryDeck& deck) {
    std::vector<Line> lines;
    for (const InventoryDeck::DeckCard& copies : deck.cards) {
        Ptr<Card> card = GameManager::Instance().GetCard(copies.typeHash);
        if (!card) {
            Log::Warning(Format("Deck {0} holds the unknown card {1}, which gets no row.", deck.id, copies.typeHash));
            continue;
        }
        lines.push_back({copies, card, PlaceInDeck(*card)});
    }
    StableSort(lines, [language = LocalizationManager::CurrentLanguageCode()](const Line& a, const Line& b) {
        return a.Place.IsBefore(b.Place, language);
    });
    return lines;
}

}  // namespace

std::vector<DeckCardsOverview::CardDisplayData> DeckCardsOverview::ListRows(const InventoryDeck& deck,
                                                                            bool ignoreGhosting) {
    std::vector<CardDisplayData> rows;
    for (const Line& line : SortedLines(deck)) {
        Ptr<InventoryCardType> type = UIDeckUtils::FindCardType(line.Copies.typeHash);
        // One line of the deck gives up to four rows: owned regular, owned premium, then both as
        // ghosts. With 3 regular copies in the deck and 2 owned, there is a row of 2 and a ghost
        // row of 1, each with 3 as CopiesInDeck.
        for (bool isGhosted : {false, true}) {
            for (bool isPremium : {false, true}) {
                int32_t copies = isPremium ? line.Copies.numPremium : line.Copies.numRegular;
                // Without an entry for the card type, 0 copies are owned and all become ghosts.
                // With ignoreGhosting, owned equals copies, which leaves 0 for the ghost row.
                int32_t owned = ignoreGhosting ? copies : std::min(copies, type ? type->Owned(isPremium) : 0);
                if (int32_t count = isGhosted ? copies - owned : owned; count > 0)
                    rows.push_back({line.Card, count, isPremium, isGhosted, copies});
            }
        }
    }
    return rows;
}

// Adds up owned and ghost rows, as CopiesInDeck covers both. It reads the widgets as they stand,
// so it tells the old state only before FillPool changes them.
int32_t DeckCardsOverview::ShownCopies(const CardDisplayData& row) const {
    int32_t copies = 0;
    for (const auto& widget : _deckCardPool) {
        if (widget->Object().IsActiveSelf() && widget->GetCardId() == row.Card->ResourceId.Id &&
            widget->IsPremium() == row.IsPremium)
            copies += widget->GetCount();
    }
    return copies;
}

// A row keeps its card where it can, so that no picture is loaded twice.
void DeckCardsOverview::FillPool(const std::vector<CardDisplayData>& rows) {
    std::vector<Ref<DeckCardSmall>> spare = std::exchange(_deckCardPool, {});
    // There are two passes: first each row claims a widget that already shows its card, finish and
    // ghosting, and only then are the leftovers refilled. In a single pass, an early row could
    // take the widget that a later row matches.
    for (const CardDisplayData& row : rows) {
        auto same = std::ranges::find_if(spare, [&](const Ref<DeckCardSmall>& widget) {
            return widget->GetCardId() == row.Card->ResourceId.Id && widget->IsPremium() == row.IsPremium &&
                   widget->IsGhosted() == row.IsGhosted;
        });
        _deckCardPool.push_back(same == spare.end() ? nullptr : *same);
        // A claimed widget leaves the spare ones, so no two rows share it. For a row without a
        // match this looks for null and removes nothing.
        std::erase(spare, _deckCardPool.back());
    }
    for (size_t i = 0; i < rows.size(); i++) {
        Ref<DeckCardSmall>& widget = _deckCardPool[i];
        if (widget)
            continue;
        widget = spare.empty() ? CreateRow() : spare.back();
        std::erase(spare, widget);
        widget->SetData(rows[i].Card, rows[i].Count, rows[i].IsPremium, rows[i].IsGhosted);
    }
    for (const auto& widget : spare) {
        widget->Object().SetActive(false);
        _deckCardPool.push_back(widget);
    }
}

void DeckCardsOverview::ShowRows(const std::vector<CardDisplayData>& rows, DeckOverviewOptions options) {
    std::vector<bool> hasGrown;
    // Has to run before FillPool, while the widgets still tell the old counts. Going from 2 copies
    // to 3 gives 2 < 3, so the row has grown; a ghost that becomes an owned copy leaves the sum as
    // it was and plays nothing.
    for (const CardDisplayData& row : rows)
        hasGrown.push_back(options.PlayNewCardFx && ShownCopies(row) < row.CopiesInDeck);
    // The rows have changed. If a card is still carried, its gap opens again in the right place.
    if (_gap)
        _gap->SetActive(false);
    // With 0 here, MakeRoomForCarriedCard takes the carried card for a new one on the next frame.
    _carriedCard = 0;

    FillPool(rows);
    for (size_t i = 0; i < rows.size(); i++) {
        const Ref<DeckCardSmall>& widget = _deckCardPool[i];
        widget->Object().SetActive(true);
        // Counting up from 0, this moves the closed gap and the spare widgets behind the rows.
        widget->Object().SetSiblingIndex(int(i));
        widget->SetCount(rows[i].Count);
        widget->ToggleClickable(options.AllowCardPress || rows[i].IsGhosted);
        widget->GetComponent<DraggableCard>()->SetEnabled(options.AllowCardDrag);
    }

    for (size_t i = 0; i < rows.size(); i++) {
        if (!hasGrown[i])
            continue;
        // Reveal needs the final place of the row, which a changed list has only after a new
        // layout. That is also why this loop is separate: by now all rows are active and in order.
        Layout::RebuildNow(*_deckCardTilesScrollRect->Content());
        _deckCardTilesScrollRect->Reveal(Rectangle::Of(*_deckCardPool[i]));
        _deckCardPool[i]->PlayNewCardFx();
    }
}

// Matches owned and ghost rows alike, so a card that the deck holds only as a ghost is found too.
Ref<DeckCardSmall> DeckCardsOverview::FindRow(int32_t cardId, bool isPremium) const {
    return Lists::FindIf(_deckCardPool, [&](const Ref<DeckCardSmall>& widget) {
        return widget->Object().IsActive() && widget->GetCardId() == cardId && widget->IsPremium() == isPremium;
    });
}

Ref<DeckCardSmall> DeckCardsOverview::CreateRow() {
    auto row = CardFactory::Instance()->CloneDeckCardSmall(&_deckCardTilesScrollRect->Content()->Object());
    row->UpdateVisualsOnEnable = true;
    row->GetComponent<DraggableCard>()->SetAncestorScrollRect(_deckCardTilesScrollRect);
    // Callbacks are added once, when the widget is made. FillPool may give it another card later
    // but adds none, and the callbacks are told the card by the row itself.
    row->AddCardPressedCallback([this](int32_t cardId, bool isPremium, bool isGhosted) {
        HideTooltipDeckCard();
        _onSmallCardPressedCallback(cardId, isPremium, isGhosted);
    });
    row->AddCardHoverCallbacks([this](int32_t cardId, bool isPremium,
                                      Rectangle& place) { ShowTooltipDeckCard(cardId, isPremium, place, false); },
                               [this] { HideTooltipDeckCard(); });
    row->AddInspectChangeRequestedCallback([this](int32_t cardId, bool isPremium, Rectangle& place, bool isInspecting) {
        if (isInspecting)
            ShowTooltipDeckCard(cardId, isPremium, place, true);
        else
            HideTooltipDeckCard();
    });
    return row;
}

// Opens a gap in the list where the carried card belongs, unless the deck already has a row for it.
void DeckCardsOverview::MakeRoomForCarriedCard() {
    const CardDragManager::Drag& drag = CardDragManager::Current();
    const bool isForDeck = drag.Source == CardDragManager::DraggableSourceTypes::CollectionPane;
    const int32_t carried = isForDeck ? drag.CardId : 0;
    // This is called on every frame, but the work below is done only when the carried card
    // changes. A drag from anywhere but the collection counts as 0, no card.
    if (std::exchange(_carriedCard, carried) == carried)
        return;
    const Ptr<Card> card = carried == 0 ? nullptr : GameManager::Instance().GetCard(carried);
    _gap->SetActive(card && !FindRow(carried, drag.IsPremium));
    if (!_gap->IsActiveSelf())
        return;
    const PlaceInDeck place(*card);
    const std::string language = LocalizationManager::CurrentLanguageCode();
    const auto rowsBefore = std::ranges::count_if(_deckCardPool, [&](const Ref<DeckCardSmall>& row) {
        return row->Object().IsActiveSelf() &&
               PlaceInDeck(*GameManager::Instance().GetCard(row->GetCardId())).IsBefore(place, language);
    });
    // With rows of cost 1, 3, 3 and 5 and a carried card of cost 4, three rows come before it, so
    // the gap takes index 3.
    _gap->SetSiblingIndex(static_cast<int>(rowsBefore));
    // Scrolls so that the gap is seen together with the rows above and below it.
    Layout::RebuildNow(*_deckCardTilesScrollRect->Content());
    for (ptrdiff_t i : {rowsBefore, rowsBefore - 1}) {
        if (i >= 0 && i < std::ssize(_deckCardPool) && _deckCardPool[i]->Object().IsActiveSelf())
            _deckCardTilesScrollRect->Reveal(Rectangle::Of(*_deckCardPool[i]));
    }
    // Comes last, so that the gap has the final say if it and the rows around it don't all fit.
    _deckCardTilesScrollRect->Reveal(Rectangle::Of(_gap->Transform()));
}

// --- The card beside a row ---

void DeckCardsOverview::ShowTooltipDeckCard(int32_t cardId, bool isPremium, Rectangle& row, bool isInstant) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardId);
    if (!card || _previewed == std::pair{cardId, isPremium})
        return;
    // Hiding clears _previewed and stops the routine, so it has to come before both are set.
    HideTooltipDeckCard();
    _previewed = {cardId, isPremium};
    _previewCoroutine = StartRoutine(RevealTooltipDeckCard(card, isPremium, &row, isInstant));
}

// The card and the row are taken by value, as the caller has returned by the time the wait ends
// and a reference to its variables would dangle.
Routine DeckCardsOverview::RevealTooltipDeckCard(Ptr<Card> card, bool isPremium, Ref<Rectangle> row, bool isInstant) {
    if (!isInstant)
        co_await WaitSeconds(_previewDelay);
    if (!_tooltipDeckCard) {
        // A child of the canvas, so that the card also covers the bars of the menu.
        _tooltipDeckCard = CardFactory::Instance()->CloneDeckCard(WinManager::Instance()->GetCanvasTransform().Get());
        // The preview must not catch the pointer itself, which belongs to the rows.
        _tooltipDeckCard->ToggleRootRaycastTarget(false);
    }
    _tooltipDeckCard->ToggleDisplay(true);
    _tooltipDeckCard->Object().SetAsLastSibling();
    _tooltipDeckCard->SetDesiredHeight(_tooltipWidth * Card3D::Height / Card3D::Width);
    DeckCardContextHandler::SetContext(*_tooltipDeckCard, card, isPremium);
    _tooltipDeckCard->PlaceBeside(*row, RectangleEdge::Left, 0.5f);
    _tooltipDeckCard->ShowHangers(isInstant);
}

void DeckCardsOverview::HideTooltipDeckCard() {
    _previewCoroutine.Stop();
    _previewed = {};
    if (_tooltipDeckCard)
        _tooltipDeckCard->ToggleDisplay(false);
}
