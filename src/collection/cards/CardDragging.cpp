/*
 * Carries a card by pointer from a list or pane to a place that accepts it. DraggableCard decides
 * whether a gesture scrolls or drags and starts the drag; CardDragManager keeps the one class-wide
 * drag and moves its row; DraggableCardDropTarget reads that drag when something is dropped. A
 * drop has to arrive before the drag is ended, since EndDrag clears the source and card id that
 * the target checks. While a drag runs, draggable cards and covers refuse hits, so the pointer
 * reaches what lies beneath them.
 */
#include "collection/cards/CardDragging.h"

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "config/GameManager.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "ui/animation/AnimationUtils.h"

DESCRIBE(CardDragManager, _draggingDeckCard, CardSize);
DESCRIBE(DraggableCard) {}
DESCRIBE(DraggableCardDropTarget, ValidDragSources, _welcome);
DESCRIBE(DropTargetCover) {}

static constexpr char CardDragSound_[] = "Db_tileholdloop";

// The four make one sound together.
void PlayCardPickupAudio() {
    for (const char* sound : {"Db_tilepickup-1", "Db_tilepickup-2", "Db_tilepickup-3", "Db_tilepickup-4"})
        AudioPlaybackManager::PlayFxSfxAudio(sound, 0);
}

void PlayCardDropAudio() {
    AudioPlaybackManager::PlayFxSfxAudio("Db_tiledrop", 0);
}

// --- CardDragManager ---

ClassWide<Ref<CardDragManager>> CardDragManager::_instance;
ClassWide<CardDragManager::Drag> CardDragManager::_drag;

// All checks come before _drag is set, because a set source is what IsDragging() goes by. A
// refused drag therefore leaves no state, and the later calls of the same gesture do nothing.
void CardDragManager::StartDrag(const Drag& drag) {
    if (IsDragging())
        return Log::Warning("Already dragging... can't start a new drag");
    if (!*_instance)
        return Log::Warning("A card was dragged before the drag manager was set up; it stays where it is.");
    Ptr<Card> card = GameManager::Instance().GetCard(drag.CardId);
    if (!card)
        return Log::Error(Format("failed to find a card with id {0}", drag.CardId));
    *_drag = drag;
    AudioPlaybackManager::PlayGenericEvent(CardDragSound_);

    DeckCardSmall& row = *(*_instance)->_draggingDeckCard;
    // ShowFlight uses the same row, so tweens still running on it are stopped before the drag
    // takes it over.
    Tween::StopAll(row.Object());
    AnimationUtils::PlayStandardInAnimation(row.Object());
    (*_instance)->FillRow(card, drag.IsPremium);
    PlayCardPickupAudio();
}

void CardDragManager::FillRow(const Ptr<Card>& card, bool isPremium) const {
    // A double card gets twice the height: with a CardSize of 200 by 40 its row is 200 by 80.
    const float lines = card->HasSubtype(CardSubtype::Double) ? 2 : 1;
    _draggingDeckCard->SetData(card, 1, isPremium);
    Rectangle::Of(*_draggingDeckCard).SetSize(CardSize.ScaledBy({1, lines}));
}

void CardDragManager::ShowFlight(int32_t cardId, bool isPremium, const Vector3& from, const Vector3& to) {
    Ptr<Card> card = GameManager::Instance().GetCard(cardId);
    // The row belongs to a running drag, so no flight may take it meanwhile. A missing manager or
    // card merely means that nothing flies.
    if (IsDragging() || !*_instance || !card)
        return;
    Ref<DeckCardSmall> row = (*_instance)->_draggingDeckCard;
    row->Object().SetActive(true);
    (*_instance)->FillRow(card, isPremium);
    // The lambda holds its own reference to the row, as the tween ends long after this method has
    // returned.
    Tween::Position(row->Transform(), to, {.From = from, .Seconds = 0.25f, .Curve = Curve::EaseOut, .OnEnd = [row] {
                                               row->Object().SetActive(false);
                                           }});
}

void CardDragManager::ContinueDrag(const PointerEvent& event) {
    if (!IsDragging())
        return;
    // The pointer is projected onto the manager's rectangle. When that gives no point, the row
    // stays where it was.
    if (auto point = Rectangle::Of(**_instance).ScreenToWorld(event.Position, event.PressCamera.Get()))
        (*_instance)->_draggingDeckCard->Transform().SetPosition(*point);
}

void CardDragManager::EndDrag() {
    // Several paths lead here, such as the end of the gesture and the disabling of the card or the
    // manager, so a second call must do nothing.
    if (!IsDragging())
        return;
    *_drag = {};
    AudioPlaybackManager::StopEvent(CardDragSound_);
    // The manager or its row may already be gone when a scene is torn down.
    if (*_instance && (*_instance)->_draggingDeckCard)
        (*_instance)->_draggingDeckCard->Object().SetActive(false);
}

void CardDragManager::OnDraggableCardDisabled(int32_t objectId) {
    // Only the card that began the drag may end it this way; other cards can be disabled while one
    // is carried.
    if (objectId == _drag->StartObjectId)
        EndDrag();
}

// --- DraggableCard ---

// A card that disappears when it is dropped is never told that the drag has ended.
void DraggableCard::Disabled() {
    _gesture = Gesture::Undecided;
    CardDragManager::OnDraggableCardDisabled(Object().Id());
    // The list is let go only if it was told of the beginning and has not yet heard of the end.
    if (std::exchange(_isListHeld, false) && _ancestorScrollRect)
        _ancestorScrollRect->LetGo();
}

void DraggableCard::OnPrepareDrag(PointerEvent& event) {
    if (_ancestorScrollRect)
        _ancestorScrollRect->OnPrepareDrag(event);
}

void DraggableCard::OnBeginDrag(PointerEvent& event) {
    _isListHeld = _isDraggable && _ancestorScrollRect;
    if (_isListHeld)
        _ancestorScrollRect->OnBeginDrag(event);
}

void DraggableCard::OnDrag(PointerEvent& event) {
    if (!_isDraggable)
        return;
    // The judgement is made once and holds until the gesture ends, so a scroll cannot turn into a
    // drag halfway.
    if (_gesture == Gesture::Undecided) {
        _gesture = Judge(event);
        if (_gesture == Gesture::Dragging)
            StartCardDrag();
    }
    if (_gesture == Gesture::Dragging)
        CardDragManager::ContinueDrag(event);
    if (_ancestorScrollRect)
        _ancestorScrollRect->OnDrag(event);
}

DraggableCard::Gesture DraggableCard::Judge(const PointerEvent& event) const {
    if (!_ancestorScrollRect)
        return Gesture::Dragging;
    // Screen pixels become canvas units here, so that the distance can be compared with the card's
    // size at any resolution.
    Vector2 moved = (event.Position - event.PressPosition) / Canvas::Of(Object())->ScaleFactor();
    Vector2 size = Rectangle::Of(*this).Size();
    // Height is tested first, so a slanting move counts as scrolling. For a card of 210 by 60, 30
    // units up or down scroll, and 30 units sideways drag.
    if (std::abs(moved.y) >= size.y / 2)
        return Gesture::Scrolling;
    return std::abs(moved.x) >= size.x / 7 ? Gesture::Dragging : Gesture::Undecided;
}

void DraggableCard::StartCardDrag() {
    using enum CardDragManager::DraggableSourceTypes;
    CardDragManager::Drag drag;
    // The widget type tells the source: a DeckCard comes from the collection, a DeckCardSmall from
    // the deck. With neither, the id stays 0 and no drag starts.
    if (auto card = GetComponent<DeckCard>()) {
        drag = {CollectionPane, card->GetCardId(), card->IsPremium(), Object().Id()};
    } else if (auto row = GetComponent<DeckCardSmall>()) {
        drag = {DeckCardPane, row->GetCardId(), row->IsPremium(), Object().Id()};
    }
    if (drag.CardId == 0)
        return Log::Error(" failed to find a valid card id from game object", Name());
    CardDragManager::StartDrag(drag);
}

void DraggableCard::OnEndDrag(PointerEvent& event) {
    _gesture = Gesture::Undecided;
    _isListHeld = false;
    CardDragManager::EndDrag();
    if (_ancestorScrollRect)
        _ancestorScrollRect->OnEndDrag(event);
}

// --- DraggableCardDropTarget ---

void DraggableCardDropTarget::OnDrop(PointerEvent&) {
    // A copy, since a handler may disable the dragged card, which clears the shared drag.
    CardDragManager::Drag drag = CardDragManager::Current();
    if (!_onCardDroppedCallback.HasHandlers() || !Takes(drag))
        return;
    PlayCardDropAudio();
    _onCardDroppedCallback(drag.CardId, drag.IsPremium);
}

bool DraggableCardDropTarget::Takes(const CardDragManager::Drag& drag) const {
    return std::ranges::count(ValidDragSources, drag.Source) > 0;
}

void DraggableCardDropTarget::EachFrame() {
    // With no drag the source is Invalid, so the sign goes out by itself unless that value is
    // listed as valid.
    if (_welcome)
        _welcome->SetActive(Takes(CardDragManager::Current()));
}
