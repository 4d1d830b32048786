/*
 * Fills a list row with a card or the two halves of a double card, and turns pointer and gamepad
 * input on it into callbacks. SetData picks the cards for the tiles, and the later steps for
 * names, art and inspection work from that list. Art is loaded separately, by UpdateCardArt or on
 * enabling. Presses report the whole card, while hovering and inspecting report the card of one
 * tile.
 */
#include "collection/cards/DeckCardSmall.h"

#include "base/Log.h"
#include "cards/CardTileComponentVisuals.h"
#include "collection/UIDeckUtils.h"
#include "collection/cards/CardDragging.h"
#include "collection/cards/DeckCard.h"
#include "config/GameManager.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/Pointer.h"
#include "ui/controls/FlexGridLayoutGroup.h"
#include "ui/display/RectTransformSwapper.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(DeckCardSmall, LayoutElement, ComponentVisuals, CountText, CountIcon, CardButton, FrameImage, NewCardFx,
         NewCardFxScaleRatio, DoubleCardPremium, DoubleCardUniqueGem, RegularFrameSprite, PremiumFrameSprite,
         RarityCrest, RarityCrestSprites);

void DeckCardSmall::Created() {
    for (const auto& tile : ComponentVisuals) {
        // Registered once for the row's lifetime: the premium flag is read at the moment of
        // hovering, so it follows later calls of SetData.
        tile->SetCallbacks([this](int32_t id) { _onPointerEnterCallback(id, _isPremium, Rectangle::Of(*this)); },
                           [this] { _onPointerExitCallback(); });
    }
}

void DeckCardSmall::Enabled() {
    if (UpdateVisualsOnEnable)
        StartRoutine(UpdateVisuals());
}

Routine DeckCardSmall::UpdateVisuals() {
    // When this row is enabled, the tiles in it are not active yet.
    co_await EndOfFrame();
    UpdateNameText();
    UpdateCardArt();
}

void DeckCardSmall::SetData(const Ptr<Card>& card, int32_t cardCountInDeck, bool isPremium, bool isGhosted,
                            const std::string& overrideNameColorHex) {
    if (!card)
        return Log::Error("Card data is null");
    _cardId = card->ResourceId.Id;
    _isPremium = isPremium;
    _isGhosted = isGhosted;
    FrameImage->SetSprite(isPremium ? PremiumFrameSprite : RegularFrameSprite);

    // A card that content doesn't know has neither name nor picture here.
    const Ptr<Card> known = GameManager::Instance().GetCard(_cardId);
    // An unknown card gives an empty list, which hides all tiles below and leaves inspection
    // nothing to show.
    _componentCards = !known                                   ? std::vector<Ptr<Card>>()
                      : known->HasSubtype(CardSubtype::Double) ? UIDeckUtils::HalvesOf(*known)
                                                               : std::vector{known};
    // This only ever shortens the list, so that each index into it is also valid for the tiles. On
    // a row with one tile a double card is then laid out as a single one.
    _componentCards.resize(std::min(_componentCards.size(), ComponentVisuals.size()));
    bool isDouble = _componentCards.size() > 1;
    if (RarityCrest) {
        // Newer content may have more rarities than there are crests.
        const auto rarity = static_cast<size_t>(card->Rarity);
        RarityCrest->Object().SetActive(rarity < RarityCrestSprites.size());
        if (rarity < RarityCrestSprites.size())
            RarityCrest->SetSprite(RarityCrestSprites[rarity]);
        // A double card shows two names, which leave less room for the crest.
        RarityCrest->Transform().SetLocalScale(Vector3::One * (isDouble ? 0.6f : 1));
    }
    // Needs the premium flag set above, which decides whether the premium mark is shown.
    SetDouble(*card, isDouble);
    SetCount(cardCountInDeck);
    for (size_t i = 0; i < ComponentVisuals.size(); i++) {
        ComponentVisuals[i]->Object().SetActive(i < _componentCards.size());
        if (i < _componentCards.size())
            ComponentVisuals[i]->UpdateUi(_componentCards[i], {isPremium, isGhosted, isDouble, overrideNameColorHex});
    }
}

void DeckCardSmall::SetDouble(const Card& card, bool isDouble) {
    DoubleCardUniqueGem->SetActive(isDouble && card.Unique);
    DoubleCardPremium->Object().SetActive(isDouble && _isPremium);
    // A negative preferred height means that the row is single, so this value doubles as the row's
    // state. It keeps a reused row from growing again: a cell of 40 gives 80, a second double card
    // leaves 80, and a single card resets it to -1 and the row to 40.
    const float doubled = LayoutElement->PreferredHeight();
    if (isDouble && doubled < 0) {
        auto list = Object().Parent() ? Object().Parent()->GetComponent<FlexGridLayoutGroup>() : nullptr;
        LayoutElement->SetPreferredHeight(2 * (list ? list->CellSize().y : Rectangle::Of(*this).Height()));
    } else if (!isDouble && doubled >= 0) {
        LayoutElement->SetPreferredHeight(-1);
        // Lists without cells leave a row as high as it is.
        Rectangle::Of(*this).SetSize(Axis::Vertical, doubled / 2);
    }
}

void DeckCardSmall::SetCount(int32_t count) {
    _count = count;
    // Setting the count hides the effect, so PlayNewCardFx has to come after SetData or SetCount.
    NewCardFx->Object().SetActive(false);
    CountText->SetText(std::to_string(count));
    CountIcon->SetSize(Axis::Vertical, ComponentVisuals.front()->CostContainer->Height());
    CountIcon->Object().SetActive(count > 1);
    // The premium mark takes its other position exactly while the count icon is visible, from two
    // copies on.
    if (count > 1)
        DoubleCardPremium->SetToAlternatePosition();
    else
        DoubleCardPremium->SetToDefaultPosition();
}

void DeckCardSmall::UpdateNameText() {
    for (size_t i = 0; i < _componentCards.size(); i++)
        ComponentVisuals[i]->UpdateNameText(*_componentCards[i]);
}

void DeckCardSmall::UpdateCardArt() {
    for (size_t i = 0; i < _componentCards.size(); i++)
        ComponentVisuals[i]->LoadArt(_componentCards[i]);
}

void DeckCardSmall::PlayNewCardFx() {
    // The effect is stretched with the row: at a ratio of 0.01, a row 300 wide gives a horizontal
    // scale of 3.
    Vector2 scale = Rectangle::Of(*this).Size().ScaledBy(NewCardFxScaleRatio);
    NewCardFx->Transform().SetLocalScale({scale.x, scale.y, 1});
    NewCardFx->Object().SetActive(true);
    NewCardFx->Play();
}

// --- Input ---

void DeckCardSmall::ToggleClickable(bool isClickable) {
    // The row handles the pointer itself in OnPointerUp, so disabling the button alone would not
    // stop presses.
    _isClickable = isClickable;
    CardButton->SetEnabled(isClickable);
}

void DeckCardSmall::AddCardHoverCallbacks(Entered enter, std::function<void()> exit) {
    _onPointerEnterCallback.Add(std::move(enter));
    _onPointerExitCallback.Add(std::move(exit));
}

// Whoever holds a row for longer reads its card, or wanted to carry it; whoever moves on by half a row scrolls the
// list.
static bool IsPress(const PointerEvent& event, const DeckCardSmall& row) {
    constexpr double LongestPress = 0.3;
    // Pointer positions are in screen pixels and the row's height in canvas units, hence the
    // division. At a scale of 2, a move of 30 pixels is 15 units, which is still a press on a row
    // 40 high, where the limit is 20. Sideways movement is not counted.
    const float moved = std::abs(event.Position.y - event.PressPosition.y) / Canvas::Of(row.Object())->ScaleFactor();
    return !event.IsCancelled && !CardDragManager::IsDragging() &&
           Pointer::SecondsHeld(event.Finger, event.Button) <= LongestPress && moved <= Rectangle::Of(row).Height() / 2;
}

void DeckCardSmall::OnPointerUp(PointerEvent& event) {
    if (_isClickable && IsPress(event, *this))
        _onPressedCallback(_cardId, _isPremium, _isGhosted);
}

void DeckCardSmall::OnSubmit(UiEvent&) {
    // Submitting counts only while the gamepad is in use; pointer presses are reported by
    // OnPointerUp.
    if (SettingsManager::UseGamepad())
        _onPressedCallback(_cardId, _isPremium, _isGhosted);
}

void DeckCardSmall::OnInspectChange(InspectEventData& event) {
    if (!SettingsManager::UseGamepad())
        return;
    // Inspection starts at the first tile; -1 marks that none is inspected and makes
    // OnUpdateSelected ignore steps.
    _currentInspectionIndex = event.IsInspecting ? 0 : -1;
    if (!_componentCards.empty())
        RequestInspection(_componentCards.front()->ResourceId.Id, event.IsInspecting);
}

void DeckCardSmall::OnDeselect(UiEvent&) {
    if (!SettingsManager::UseGamepad())
        return;
    _currentInspectionIndex = -1;
    constexpr int32_t NoCard = 0;
    // Sent even if nothing was being inspected, so handlers must accept an end without a start,
    // with 0 as the card.
    RequestInspection(NoCard, false);
}

void DeckCardSmall::OnUpdateSelected(UiEvent& event) {
    if (!SettingsManager::UseGamepad() || _currentInspectionIndex < 0 || !_onInspectChangeRequested.HasHandlers())
        return;
    int next = _currentInspectionIndex + InspectionStepThisFrame();
    // Stepping up from the first half gives -1, which becomes a huge number as size_t and is
    // rejected by the same test as a step past the last half.
    if (next == _currentInspectionIndex || size_t(next) >= _componentCards.size())
        return;
    // The event is used up only when the inspection really moves; at either end it stays unused.
    event.Use();
    _currentInspectionIndex = next;
    RequestInspection(_componentCards[next]->ResourceId.Id, true);
}

void DeckCardSmall::RequestInspection(int32_t cardId, bool isInspecting) {
    _onInspectChangeRequested(cardId, _isPremium, Rectangle::Of(*this), isInspecting);
}
