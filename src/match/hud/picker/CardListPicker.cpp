/*
 * Shows cards as rows, lets the player pick among them and reports the answer once. SetData only
 * stores the cards; LateFrame builds the rows and decides whether an answer is awaited. Presses
 * and the gamepad's focus both end in Select, and ConfirmSelection or Cancel uses up _awaitsAnswer
 * before it raises its event. The rows share one preview card, which a routine reveals after a
 * delay. Initialize has to come before the first preview, which needs the board and the MatchUI.
 */
#include "match/hud/picker/CardListPicker.h"

#include "cards/Card3D.h"
#include "config/GameManager.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "match/board/BoardState.h"
#include "match/hud/CanvasCard.h"
#include "match/hud/MatchUI.h"
#include "match/hud/picker/CardListItem.h"
#include "match/hud/picker/CardListRows.h"
#include "match/session/GameNetworkManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"

// The card itself, or the half of it that has this id.
static Ptr<ClientCard> PartOf(const Ptr<ClientCard>& card, int32_t cardId) {
    // The listed card is tried first, then its component cards, then the general definition of
    // that id. An id that nothing knows gives the whole card, so the preview still has something
    // to show.
    if (cardId == card->CardId || cardId == card->OverrideCardId)
        return card;
    if (Ptr<ClientCard> half = card->GetComponentCardByBaseCardId(cardId))
        return half;
    Ptr<Card> definition = GameManager::Instance().GetCard(cardId);
    return definition ? Make<ClientCard>(definition) : card;
}

DESCRIBE(CardListPicker, _listItemPrefab, _titleText, _contentRoot, _emptyText, _closeButton, _confirmButton,
         _cancelButton, _previewCardRoot, _previewCardRectTransform, _previewDelay, _creatureText, _actionText,
         _itemText, _supportText);

void CardListPicker::Initialize(Ref<MatchUI> matchUI, Ref<BoardState> boardState) {
    MatchUIRef = matchUI;
    BoardStateRef = boardState;
    _closeButton->OnClick.Add(this, [this] { OnUserClose(); });
    _confirmButton->OnClick.Add(this, &CardListPicker::ConfirmSelection);
    _cancelButton->OnClick.Add(this, &CardListPicker::Cancel);
}

// --- Rows ---

void CardListPicker::SetData(std::vector<Ptr<ClientCard>> clientCards, Options options) {
    // Of several calls before the next LateFrame, only the last list is built. The old rows stand
    // until then, but ResetState stops them from being picked under the new options.
    _pendingCards = std::move(clientCards);
    _options = std::move(options);
    ResetState();
}

void CardListPicker::SetTitle(const std::string& localized) {
    _titleText->SetLocalizedText(localized);
}

void CardListPicker::LateFrame() {
    // The list is taken out before it is built, so it is built once. An empty list still counts as
    // pending: it clears the old rows and brings up the empty text.
    if (_pendingCards)
        Rebuild(*std::exchange(_pendingCards, std::nullopt));
}

void CardListPicker::Rebuild(const std::vector<Ptr<ClientCard>>& cards) {
    // Has to run while the old rows exist, since it unmarks them and drops the selection's
    // references to them.
    ResetState();
    for (const Ref<CardListItem>& item : std::exchange(_currentItems, {}))
        SceneObject::Destroy(&item->Object());

    for (CardItemData& row : CardListRows::Build(cards, _options)) {
        auto item = SceneObject::Copy(_listItemPrefab, _contentRoot.Get())->GetComponent<CardListItem>();
        item->SetData(std::move(row));
        item->OnHover.Add(this,
                          [this](CardListItem& hovered, int32_t id) { ShowPreviewCard(hovered, id, _previewDelay); });
        item->OnHoverExit.Add(this, &CardListPicker::HidePreviewCard);
        item->OnPress.Add(this, &CardListPicker::Select);
        _currentItems.push_back(item);
    }
    const bool isSpectating = GameNetworkManager::Instance()->IsSpectating();
    // A spectator sees the same rows, but Select, ConfirmSelection and Cancel then do nothing.
    _awaitsAnswer = _options.IsSelectable() && !isSpectating;
    _cancelButton->Object().SetActive(_options.AllowCancel && !isSpectating);
    _emptyText->SetActive(_currentItems.empty());
    ShowCounts();
}

// Inactive parents are searched too, so the lookup does not depend on the list being open. The
// content root must lie within a ScrollView, as the result is not tested.
ScrollView& CardListPicker::Scroll() const {
    return *_contentRoot->GetComponentInParents<ScrollView>(Inactive::Include);
}

void CardListPicker::ShowCounts() {
    // Adds up copies, not rows: a row of 3 creatures and a row of 1 give 4. A row that matches
    // both kinds of one label counts once there, but it may count under several labels.
    auto show = [this](Label& label, std::initializer_list<CardSubtype> kinds) {
        int32_t count = 0;
        for (const Ref<CardListItem>& item : _currentItems) {
            const CardItemData& row = item->Data();
            if (std::ranges::any_of(kinds, [&](CardSubtype kind) { return row.ClientCard->HasCardSubtype(kind); }))
                count += row.Count;
        }
        label.SetText(std::to_string(count));
    };
    show(*_creatureText, {CardSubtype::Creature});
    show(*_actionText, {CardSubtype::HasAction, CardSubtype::Spell});
    show(*_itemText, {CardSubtype::Item});
    show(*_supportText, {CardSubtype::Support});
}

// The last list may have been left in its middle.
void CardListPicker::Enabled() {
    Scroll().SetVerticalPosition(1);
}

void CardListPicker::CloseWindow() {
    ResetState();
    Object().SetActive(false);
}

void CardListPicker::ResetState() {
    // Cleared before ShowSelection, which then unmarks the rows and hides the confirm button.
    // _pendingCards is left alone, because SetData calls this right after storing its list.
    _selectedCards.clear();
    ShowSelection();
    _awaitsAnswer = false;
    _focusIndex = 0;
    HidePreviewCard();
}

// --- Picking ---

void CardListPicker::Select(CardListItem& item) {
    if (!_awaitsAnswer)
        return;
    // With SingleSelect the list is emptied first, so the erase below finds nothing and a second
    // press keeps the row selected. Otherwise a second press takes it out: pressing A, B, A leaves
    // B.
    if (_options.SingleSelect)
        _selectedCards.clear();
    if (std::erase(_selectedCards, Ref(&item)) == 0)
        _selectedCards.emplace_back(&item);
    ShowSelection();
}

void CardListPicker::ShowSelection() {
    for (const Ref<CardListItem>& item : _currentItems)
        item->SetSelectedState(std::ranges::count(_selectedCards, item) > 0);
    _confirmButton->Object().SetActive(IsSelectionValid());
}

bool CardListPicker::IsSelectionValid() const {
    return !_selectedCards.empty() && _selectedCards.front()->Data().Usable;
}

void CardListPicker::ConfirmSelection() {
    // Validity is tested first, so an attempt without a valid selection does not use up the
    // answer. The flag falls before the event is raised, so a handler that confirms again gets
    // nothing.
    if (!IsSelectionValid() || !std::exchange(_awaitsAnswer, false))
        return;
    // The records are copied in the order of picking, so handlers may close or refill the list
    // without changing what they were given.
    std::vector<CardItemData> selection;
    for (const Ref<CardListItem>& item : _selectedCards)
        selection.push_back(item->Data());
    OnUserSelect(selection);
}

void CardListPicker::Cancel() {
    // Shares its flag with ConfirmSelection: whichever comes first is the only answer.
    if (std::exchange(_awaitsAnswer, false))
        OnUserCancel();
}

// --- The gamepad's focus ---

Ref<CardListItem> CardListPicker::FocusedItem() const {
    // Null for an empty list, which is why the callers test the result.
    return _focusIndex < _currentItems.size() ? _currentItems[_focusIndex] : nullptr;
}

void CardListPicker::Focus_Select() {
    if (Ref<CardListItem> item = FocusedItem())
        Select(*item);
}

void CardListPicker::Focus_ShowPreview() {
    // The gamepad asks for the preview on purpose, so it does not wait as a hover does.
    if (Ref<CardListItem> item = FocusedItem())
        ShowPreviewCard(*item, item->Data().ClientCard->CardId, 0);
}

void CardListPicker::Focus_EnsureValidity() {
    if (Ref<CardListItem> item = FocusedItem(); item && item->Data().Usable)
        RefreshHighlights();
    else
        Focus_MoveDown();
}

void CardListPicker::MoveFocus(int step) {
    size_t count = _currentItems.size();
    for (size_t distance = 1; distance < count; distance++) {
        // Adding count - distance steps back without going below zero in unsigned numbers. With 5
        // rows and the focus on 1, stepping up tries (1 + 4) % 5 = 0, then (1 + 3) % 5 = 4. The
        // loop ends before it returns to the start, so the focus stays put when no other row is
        // usable.
        size_t index = (_focusIndex + (step > 0 ? distance : count - distance)) % count;
        if (!_currentItems[index]->Data().Usable)
            continue;
        _focusIndex = index;
        return RefreshHighlights();
    }
}

// The scroll position runs from 1 at the first row to 0 at the last: with 5 rows, index 2 gives 1
// - 2/4 = 0.5. A single row is left out, as it would divide by zero.
void CardListPicker::RefreshHighlights() {
    for (const Ref<CardListItem>& item : _currentItems)
        item->SetFocused(item == FocusedItem());
    // A long list scrolls along with the focus.
    if (_currentItems.size() > 1)
        Scroll().SetVerticalPosition(1 -
                                     static_cast<float>(_focusIndex) / static_cast<float>(_currentItems.size() - 1));
}

// --- The preview ---

void CardListPicker::ShowPreviewCard(const CardListItem& item, int32_t cardId, float delay) {
    // Repeated hovers over the same part leave the running delay alone. The other half of a double
    // card has another id and starts anew.
    if (_previewItem.Get() == &item && _previewCardId == cardId)
        return;
    // Comes before the new item is noted, because it clears _previewItem and stops the previous
    // delay.
    HidePreviewCard();
    if (!_previewCard) {
        _previewCard = MakeCanvasCard(*_previewCardRoot, *BoardStateRef);
        if (!_previewCard)
            return;
        _previewCard->Object().SetActive(false);
    }
    _previewItem = &item;
    _previewCardId = cardId;
    // Its picture loads during the delay.
    _previewCard->SetLayoutStyle(CardVisualLayoutType::Default);
    _previewCard->SetCardAndRefreshVisuals(PartOf(item.Data().ClientCard, cardId), BoardStateRef);
    _previewRoutine = StartRoutine(ActivatePreview(delay));
}

Routine CardListPicker::ActivatePreview(float delay) {
    if (delay > 0)
        co_await WaitSeconds(delay);
    _previewCard->Object().SetActive(true);
    MatchUIRef->ShowCardHangers(*_previewCard, *_previewCardRectTransform, *BoardStateRef);
}

void CardListPicker::HidePreviewCard() {
    // Stopped before the early return, so a preview that is still waiting is cancelled too. The
    // hangers appear together with the card, so they need hiding only when the card is active.
    _previewRoutine.Stop();
    _previewItem = nullptr;
    if (!_previewCard || !_previewCard->Object().IsActiveSelf())
        return;
    _previewCard->Object().SetActive(false);
    if (MatchUIRef)
        MatchUIRef->HideCardHangers();
}
