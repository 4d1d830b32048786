/*
 * Shows a list of cards as small rows and manages one large card for them all. SetRows reuses the
 * rows it has, makes those that are lacking and hides the surplus; Clear destroys them. The
 * callbacks that MakeRow attaches lead to the large card: resting on a row shows it after a wait,
 * a request to inspect shows it at once. Both end in HideTooltipDeckCard, which also cancels a
 * wait that is still running.
 */
#include "store/CardRows.h"

#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardContextHandler.h"
#include "collection/cards/DeckCardSmall.h"
#include "config/GameManager.h"
#include "config/cards/DeckInfo.h"
#include "engine/SceneObject.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "ui/PlatformUtils.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/input/ScrollRectGamepadInput.h"
#include "ui/windows/UiHideOnOcclude.h"
#include "ui/windows/WinManager.h"

DESCRIBE(CardRows, _deckTileParent, _cardScrollRect, _rowTemplate, _areRowsClickable, _isTooltipFrontmost);

CardRow CardRow::Named(const std::string& name, int32_t count, bool isPremium) {
    Ptr<::Card> card = GameManager::Instance().GetCard(MurmurHash3::Hash(name));
    // The row is returned even so, with a null card, and SetRows then leaves its place hidden.
    if (!card)
        Log::Error("Could not find card in deck with name: " + name + ". Skipping it.");
    return {card, count, isPremium};
}

std::vector<CardRow> CardRow::OfDeck(const DeckInfo& deck) {
    std::vector<CardRow> rows;
    // Adding 1 on the left keeps an empty deck out of the loop; size() - 1 would wrap around to a
    // huge number. A deck of 31 lines gives 30 rows, one of a single line none.
    for (size_t line = 0; line + 1 < deck.Cards.size(); ++line)
        rows.push_back(Named(deck.Cards[line].TypeName, deck.Cards[line].Count));
    return rows;
}

// The screen may become narrower while the large card is shown.
void CardRows::EachFrame() {
    if (_tooltipDeckCard)
        _tooltipDeckCard->EnsureOnScreen();
}

void CardRows::SetRows(const std::vector<CardRow>& rows) {
    HideTooltipDeckCard();
    if (!_deckTileParent)
        _deckTileParent = &_cardScrollRect->Content()->Object();
    // The pool grows here and never shrinks: after 5 rows, a list of 3 leaves two that the loop
    // below hides.
    while (_rows.size() < rows.size())
        _rows.push_back(MakeRow());
    // Replaces the former set of pictures, so those of the new rows are loaded before the rows get
    // their data.
    _pictures.emplace();
    for (const CardRow& row : rows) {
        if (row.Card)
            _pictures->Load(*row.Card, row.IsPremium);
    }
    for (size_t i = 0; i < _rows.size(); ++i) {
        bool isUsed = i < rows.size() && rows[i].Card;
        _rows[i]->Object().SetActive(isUsed);
        // While the list itself is inactive, a used row is told to bring its visuals up to date
        // once it is enabled.
        _rows[i]->UpdateVisualsOnEnable = isUsed && !Object().IsActive();
        if (isUsed)
            _rows[i]->SetData(rows[i].Card, rows[i].Count, rows[i].IsPremium);
    }
    if (_cardScrollRect)
        _cardScrollRect->Content()->SetAnchoredPosition({});
}

void CardRows::Clear() {
    HideTooltipDeckCard();
    _pictures.reset();
    // The member is emptied before the first row is destroyed, so it never lists rows that are on
    // their way out.
    for (const Ref<DeckCardSmall>& row : std::exchange(_rows, {})) {
        if (row)
            SceneObject::Destroy(&row->Object());
    }
    if (_tooltipDeckCard)
        SceneObject::Destroy(&_tooltipDeckCard->Object());
}

std::vector<Ref<DeckCardSmall>> CardRows::ShownRows() const {
    std::vector<Ref<DeckCardSmall>> shown = _rows;
    // Asks for the row's own switch, so rows in use also count while the window around them is
    // hidden.
    std::erase_if(shown, [](const auto& row) { return !row->Object().IsActiveSelf(); });
    return shown;
}

void CardRows::SetGamepadForceSmallCardSelection(bool forces) {
    if (auto input = _cardScrollRect ? _cardScrollRect->GetComponent<ScrollRectGamepadInput>() : nullptr)
        input->SetForceChildSelection(forces);
}

Ref<DeckCardSmall> CardRows::MakeRow() {
    Ref<DeckCardSmall> row = _rowTemplate
                                 ? SceneObject::Copy(_rowTemplate, _deckTileParent.Get())->GetComponent<DeckCardSmall>()
                                 : CardFactory::Instance()->CloneDeckCardSmall(_deckTileParent.Get());
    row->ToggleClickable(_areRowsClickable);
    row->AddCardPressedCallback([this](auto...) { OnRowPressed(); });
    row->AddCardHoverCallbacks(
        [this](int32_t cardId, bool isPremium, Rectangle& place) {
            // A wait begun on another row must not go on, or its card would appear beside a row
            // that the pointer has left.
            _hover.Stop();
            if (FollowsPointer)
                _hover = StartRoutine(ShowAfterRest(cardId, isPremium, &place));
        },
        [this] { HideTooltipDeckCard(); });
    row->AddInspectChangeRequestedCallback([this](int32_t cardId, bool isPremium, Rectangle& place, bool wantInspect) {
        wantInspect ? ShowTooltipDeckCard(cardId, isPremium, place, true) : HideTooltipDeckCard();
    });
    // This already creates the large card, hidden, because the tooltip needs its rectangle as an
    // anchor.
    if (auto tooltip = row->GetComponent<TooltipTrigger>())
        tooltip->SetAnchorRectTransform(&TooltipDeckCard().RectTransform());
    return row;
}

DeckCard& CardRows::TooltipDeckCard() {
    if (!_tooltipDeckCard) {
        _tooltipDeckCard = CardFactory::Instance()->CloneDeckCard(&Object());
        _tooltipDeckCard->SetDesiredHeight(PlatformUtils::HasLargeControls() ? 780 : 480);
        _tooltipDeckCard->ToggleDisplay(false);
        // The large card must not catch the pointer, or it could take it from the row and so end
        // the hover that shows it.
        _tooltipDeckCard->ToggleRootRaycastTarget(false);
        _tooltipDeckCard->Object().AddComponent<UiHideOnOcclude>();
    }
    return *_tooltipDeckCard;
}

Routine CardRows::ShowAfterRest(int32_t cardId, bool isPremium, Ref<Rectangle> row) {
    co_await WaitSeconds(0.5f);
    // The row may have been destroyed during the half second, which is why it is held as a Ref and
    // checked again.
    if (row)
        ShowTooltipDeckCard(cardId, isPremium, *row, false);
}

void CardRows::ShowTooltipDeckCard(int32_t cardId, bool isPremium, const Rectangle& row, bool instantHangers) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardId);
    if (!card)
        return;
    DeckCard& widget = TooltipDeckCard();
    if (_isTooltipFrontmost)
        WinManager::Instance()->BringToFront(widget.Object());
    widget.ToggleDisplay(true);
    DeckCardContextHandler::SetContext(widget, card, isPremium);
    widget.PlaceBeside(row, RectangleEdge::Left, 0.5f);
    widget.ShowHangers(instantHangers);
}

void CardRows::HideTooltipDeckCard() {
    // Comes before the early return, because during the wait the large card is not yet shown.
    _hover.Stop();
    if (!_tooltipDeckCard || !_tooltipDeckCard->Object().IsActiveSelf())
        return;
    _tooltipDeckCard->ToggleDisplay(false);
    DeckCard::HideHangers();
}
