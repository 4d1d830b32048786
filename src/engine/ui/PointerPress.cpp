#include "engine/ui/PointerPress.h"

#include "engine/GameTime.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"

void PointerPress::Begin(const PointerEvent& pointer, bool isForNobody) {
    _event = pointer;
    _isHeld = true;
    _isDragging = _isFar = false;
    _beganAt = Pointer::SecondsWatched();
    _mayClick = !isForNobody;
    if (_mayClick)
        PressDown();
    _event.Dragged = FindDragged(_mayClick);
    const PointerEvent prepared = Send(_event.Dragged, &PrepareDragHandler::OnPrepareDrag);
    _event.WaitsForDistance = prepared.WaitsForDistance;
    if (!prepared.IsUsed())
        return;
    // A press that stops a gliding list isn't meant for what has just come under the finger.
    _event.ClickCount = _clicks = 0;
    _mayClick = false;
}

void PointerPress::PressDown() {
    _clickHandler = UiEvents::FindHandler<PointerClickHandler>(_event.Under);
    _event.ClickCount = CountClick();
    Ref<SceneObject> selected = Selection::Current();
    if (selected && selected != UiEvents::FindHandler<SelectHandler>(_event.Under))
        Selection::Clear();
    Ref<SceneObject> pressed = UiEvents::FindHandler<PointerDownHandler>(_event.Under);
    _event.Pressed = pressed ? pressed : _clickHandler;
    Send(_event.Pressed, &PointerDownHandler::OnPointerDown);
}

// A row or a slider that was not pressed is not dragged either, but the list around it is.
Ref<SceneObject> PointerPress::FindDragged(bool isPressed) const {
    Ref<SceneObject> dragged = UiEvents::FindHandler<DragHandler>(_event.Under);
    while (dragged && !isPressed && UiEvents::Handles<PointerDownHandler>(*dragged))
        dragged = UiEvents::FindHandler<DragHandler>(dragged->Parent());
    return dragged;
}

void PointerPress::Move(const PointerEvent& pointer) {
    if (!_isHeld)
        return;
    Follow(pointer);
    _isFar |= (_event.Position - _event.PressPosition).Length() >= Pointer::DragDistance(_event.Finger);
    if (!_isDragging && _event.Dragged && (_isFar || !_event.WaitsForDistance)) {
        _isDragging = true;
        Send(_event.Dragged, &BeginDragHandler::OnBeginDrag);
    }
    if (!_isDragging)
        return;
    // A small movement is no drag, because a hand trembles while it presses. What is dragged itself, like a slider,
    // still looks pressed then; its release is no click all the same.
    if (_isFar)
        _mayClick &= _event.Pressed == _event.Dragged;
    Send(_event.Dragged, &DragHandler::OnDrag);
}

void PointerPress::End(const PointerEvent& pointer, bool isCancelled) {
    if (!std::exchange(_isHeld, false))
        return;
    Follow(pointer);
    const bool isDrag = _isDragging && _isFar;
    auto isClick = [&] {
        return _mayClick && !isDrag && !isCancelled && _clickHandler &&
               UiEvents::FindHandler<PointerClickHandler>(_event.Under) == _clickHandler;
    };
    _event.IsClick = isClick();
    _event.IsCancelled = isCancelled;
    Send(_event.Pressed, &PointerUpHandler::OnPointerUp);
    // Asked again, because a handler of the release may have changed what lies under the pointer.
    if (isClick())
        Send(_clickHandler, &PointerClickHandler::OnPointerClick);
    if (!_isDragging)
        return;
    if (isDrag && !isCancelled)
        Send(UiEvents::FindHandler<DropHandler>(_event.Under), &DropHandler::OnDrop);
    Send(_event.Dragged, &EndDragHandler::OnEndDrag);
    _isDragging = false;
}

double PointerPress::SecondsHeld() const {
    return Pointer::SecondsWatched() - _beganAt;
}

void PointerPress::Follow(const PointerEvent& pointer) {
    _event.Position = pointer.Position;
    _event.Movement = pointer.Movement;
    _event.Under = pointer.Under;
}

int PointerPress::CountClick() {
    double now = GameTime::RealSinceStart();
    bool isQuick = now - _lastPress <= Pointer::DoubleClickTime && _clickHandler == _lastHandler;
    _lastPress = now;
    _lastHandler = _clickHandler;
    _clicks = isQuick ? _clicks + 1 : 1;
    return _clicks;
}
