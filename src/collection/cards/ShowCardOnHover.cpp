/*
 * Shows a card or a card back beside an element once the pointer has rested on it. The base class
 * does the timing, the placing and the choice of widget, and calls Fill for the content, which a
 * derived class takes from what its SetData stored. So SetData comes first. Leaving the element,
 * disabling it or a failed Fill ends in Hide, which also stops a wait that is still running.
 */
#include "collection/cards/ShowCardOnHover.h"

#include <tuple>
#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/CardFactory.h"
#include "config/GameManager.h"
#include "engine/ui/Pointer.h"
#include "ui/controls/TooltipTrigger.h"
#include "ui/windows/WinManager.h"

DESCRIBE(HoverPreview) {}
DESCRIBE(ShowCardOnHover) {}
DESCRIBE(ShowCardBackOnHover) {}

void HoverPreview::SetPlace(const HoverPreviewPlace& place, const char* caller) {
    // A widget given once stays in use when a later place names none, while the rest of the place
    // is replaced.
    Ref<DeckCard> widget = place.TooltipDeckCard ? place.TooltipDeckCard : _place.TooltipDeckCard;
    _place = place;
    _place.TooltipDeckCard = widget;
    if (place.AnchorEdge != RectangleEdge::Left && place.AnchorEdge != RectangleEdge::Right) {
        Log::Warning(Format("{0}.SetData() unsupported anchorEdge({1}) default to Left.", caller, place.AnchorEdge));
        _place.AnchorEdge = RectangleEdge::Left;
    }
}

void HoverPreview::OnPointerEnter(PointerEvent&) {
    _showCardCoroutine.Stop();
    _showCardCoroutine = StartRoutine(ShowAfterRest());
}

Routine HoverPreview::ShowAfterRest() {
    // A screen that opens below the pointer shows no preview at once.
    constexpr float ACTIVE_DELAY = 0.75f;
    constexpr float Rest = 0.5f;
    // Enabled 0.2 s ago, the element waits 0.55 s more and then the rest of 0.5 s; after 0.75 s or
    // longer, only the 0.5 s.
    auto elapsed = float(GameTime::RealSinceStart() - _showTime);
    if (elapsed < ACTIVE_DELAY)
        co_await WaitSeconds(ACTIVE_DELAY - elapsed);
    Prepare(TakeWidget());
    co_await WaitSeconds(Rest);
    ShowTooltipDeckCard(_place.CardParentTransform ? *_place.CardParentTransform : Rectangle::Of(*this));
    // Whoever holds a thing to see its card doesn't want to press it.
    Pointer::SpendTouchOn(Object());
}

DeckCard& HoverPreview::TakeWidget() {
    if (_place.TooltipDeckCard)
        return *_place.TooltipDeckCard;
    // On the canvas itself no list cuts it off and no later row covers it.
    DeckCard& shared = *CardFactory::Instance()->GetSharedHoverCard();
    // Done twice for a hover, before Prepare and again on showing, so the shared widget is back on
    // top even if another element took it during the wait.
    shared.Object().SetParent(WinManager::Instance()->GetCanvasTransform().Get(), Placement::KeepLocal);
    shared.Object().SetAsLastSibling();
    if (auto tooltip = GetComponent<TooltipTrigger>())
        tooltip->SetAnchorRectTransform(&shared.RectTransform());
    return shared;
}

void HoverPreview::ShowTooltipDeckCard(const Rectangle& anchor, bool instantHangers) {
    _shown = &TakeWidget();
    _shown->ToggleDisplay(true);
    // _shown is already set here, so Hide can switch the widget off again when there is no
    // content.
    if (!Fill(*_shown))
        return Hide();
    // A distance of 20 at an anchor 200 wide is a shift of 0.1, which gives 0.6 for the left edge
    // and 0.4 for the right.
    float shift = _place.DistanceFromAnchor / anchor.Width();
    _shown->PlaceBeside(anchor, _place.AnchorEdge, 0.5f + (_place.AnchorEdge == RectangleEdge::Left ? shift : -shift));
    _shown->ShowHangers(instantHangers);
}

void HoverPreview::Hide() {
    _showCardCoroutine.Stop();
    if (Ref<DeckCard> shown = std::exchange(_shown, nullptr))
        shown->ToggleDisplay(false);
}

void ShowCardOnHover::SetData(int32_t cardHash, bool isPremium, const HoverPreviewPlace& place) {
    _cardHash = cardHash;
    _isPremium = isPremium;
    SetPlace(place, "ShowCardOnHover");
}

void ShowCardOnHover::HandleDeckCardSmallInspectChangeRequested(int32_t cardId, bool isPremium, const Rectangle& row,
                                                                bool wantInspect) {
    if (!wantInspect)
        return Hide();
    // The request may be for one half of the element's card.
    const auto own = std::pair(std::exchange(_cardHash, cardId), std::exchange(_isPremium, isPremium));
    // Fill reads the two fields, so they hold the requested card during this call and get the
    // element's own back for the next hover.
    ShowTooltipDeckCard(row, true);
    std::tie(_cardHash, _isPremium) = own;
}

bool ShowCardOnHover::Fill(DeckCard& widget) {
    Ptr<Card> card = GameManager::Instance().GetCard(_cardHash);
    if (card)
        DeckCardContextHandler::SetContext(widget, card, _isPremium);
    return card != nullptr;
}

void ShowCardBackOnHover::SetData(const std::string& cardBackItemKey, const HoverPreviewPlace& place) {
    _cardBackItemKey = cardBackItemKey;
    SetPlace(place, "ShowCardBackOnHover");
}

bool ShowCardBackOnHover::Fill(DeckCard& widget) {
    widget.ShowRewardCardBack(GameManager::Instance().Config->CardSharedGraphics->FindCardBackData(_cardBackItemKey));
    return true;
}
