#include "engine/ui/PointerPress.h"

#include "engine/GameTime.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Selection.h"

void PointerPress::Begin(const PointerEvent& pointer) {
    if (!UiEvents::AcceptsPress(pointer.Under))
        return;
    _isHeld = _mayClick = true;
    _isDragging = false;
    _clickHandler = UiEvents::FindHandler<PointerClickHandler>(pointer.Under);
    int clicks = CountClick();
    _event = pointer;
    _event.ClickCount = clicks;

    Ref<SceneObject> selected = Selection::Current();
    if (selected && selected != UiEvents::FindHandler<SelectHandler>(pointer.Under))
        Selection::Clear();
    Ref<SceneObject> pressed = UiEvents::FindHandler<PointerDownHandler>(pointer.Under);
    _event.Pressed = pressed ? pressed : _clickHandler;
    Send(_event.Pressed, &PointerDownHandler::OnPointerDown);
    _event.Dragged = UiEvents::FindHandler<DragHandler>(pointer.Under);
    const PointerEvent prepared = Send(_event.Dragged, &PrepareDragHandler::OnPrepareDrag);
    _event.WaitsForDistance = prepared.WaitsForDistance;
    if (!prepared.IsUsed())
        return;
    // Whoever stops a gliding list does not mean what has just come under the finger.
    _event.ClickCount = 0;
    _mayClick = false;
}

void PointerPress::Move(const PointerEvent& pointer) {
    if (!_isHeld)
        return;
    Follow(pointer);
    bool isFar = (_event.Position - _event.PressPosition).Length() >= Pointer::DragDistance(_event.Finger);
    if (!_isDragging && _event.Dragged && (isFar || !_event.WaitsForDistance)) {
        _isDragging = true;
        _mayClick = _event.Pressed == _event.Dragged;
        Send(_event.Dragged, &BeginDragHandler::OnBeginDrag);
    }
    if (_isDragging)
        Send(_event.Dragged, &DragHandler::OnDrag);
}

void PointerPress::End(const PointerEvent& pointer, bool isCancelled) {
    if (!std::exchange(_isHeld, false))
        return;
    Follow(pointer);
    Send(_event.Pressed, &PointerUpHandler::OnPointerUp);
    Ref<SceneObject> handler = UiEvents::FindHandler<PointerClickHandler>(_event.Under);
    if (_mayClick && !isCancelled && handler && handler == _clickHandler)
        Send(handler, &PointerClickHandler::OnPointerClick);
    if (!_isDragging)
        return;
    if (!isCancelled)
        Send(UiEvents::FindHandler<DropHandler>(_event.Under), &DropHandler::OnDrop);
    Send(_event.Dragged, &EndDragHandler::OnEndDrag);
    _isDragging = false;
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
    return isQuick ? _event.ClickCount + 1 : 1;
}
