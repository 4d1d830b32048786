#pragma once

#include <optional>

#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/input/Mouse.h"

// What an event tells its handlers. Several handlers get the same one, and the sender looks at it afterwards.
class UiEvent {
public:
    bool IsUsed() const { return _isUsed; }
    void Use() { _isUsed = true; }

private:
    bool _isUsed = false;
};

class PointerEvent : public UiEvent {
public:
    // On the screen, in pixels from the lower left.
    Vector2 Position;
    Vector2 Movement;
    Vector2 PressPosition;
    // Notches of the wheel.
    Vector2 Scroll;
    MouseButton Button = MouseButton::Left;
    // Pointer::Mouse, or the touch's finger.
    int Finger = -1;
    // 2 for the second click in quick succession, and so on. 0 when the press has only stopped a gliding list.
    int ClickCount = 0;
    // The camera of the canvas on which the press lies; none without one.
    Ref<Camera> PressCamera;
    // At a release: a click follows.
    bool IsClick = false;
    // At a release: nobody has let go, but a window has opened over it, or another program is in front.
    bool IsCancelled = false;
    // What lies under the pointer now, what took the press, and what is being dragged.
    Ref<SceneObject> Under;
    Ref<SceneObject> Pressed;
    Ref<SceneObject> Dragged;
    // Cleared while a drag is prepared: then it begins with the first movement.
    bool WaitsForDistance = true;

    bool IsFinger() const { return Finger >= 0; }
    // The mouse has come. Nobody has touched what appears under a resting one, and a finger only comes to press.
    bool IsHover() const { return !IsFinger() && Movement != Vector2(); }
};

ENUM(MoveDirection, int32_t, Left, Up, Right, Down, None);

class MoveEvent : public UiEvent {
public:
    Vector2 Movement;
    MoveDirection Direction = MoveDirection::None;
};

// A component gets the events whose handlers it derives from. The game adds its own in the same way.
#define UI_EVENT_HANDLER(name, operation, event)  \
    class name {                                  \
    public:                                       \
        virtual ~name() = default;                \
        virtual void operation(event& event) = 0; \
    }

UI_EVENT_HANDLER(PointerEnterHandler, OnPointerEnter, PointerEvent);
UI_EVENT_HANDLER(PointerExitHandler, OnPointerExit, PointerEvent);
UI_EVENT_HANDLER(PointerDownHandler, OnPointerDown, PointerEvent);
// Goes to the object that took the press, wherever the release is.
UI_EVENT_HANDLER(PointerUpHandler, OnPointerUp, PointerEvent);
UI_EVENT_HANDLER(PointerClickHandler, OnPointerClick, PointerEvent);
// At the press, before it is known whether a drag follows. Used when the press is for the list alone.
UI_EVENT_HANDLER(PrepareDragHandler, OnPrepareDrag, PointerEvent);
UI_EVENT_HANDLER(BeginDragHandler, OnBeginDrag, PointerEvent);
UI_EVENT_HANDLER(DragHandler, OnDrag, PointerEvent);
UI_EVENT_HANDLER(EndDragHandler, OnEndDrag, PointerEvent);
UI_EVENT_HANDLER(DropHandler, OnDrop, PointerEvent);
UI_EVENT_HANDLER(ScrollHandler, OnScroll, PointerEvent);

UI_EVENT_HANDLER(SelectHandler, OnSelect, UiEvent);
UI_EVENT_HANDLER(DeselectHandler, OnDeselect, UiEvent);
// Each frame, to the selected object. One that uses it keeps the keyboard to itself.
UI_EVENT_HANDLER(UpdateSelectedHandler, OnUpdateSelected, UiEvent);
UI_EVENT_HANDLER(SubmitHandler, OnSubmit, UiEvent);
UI_EVENT_HANDLER(CancelHandler, OnCancel, UiEvent);
UI_EVENT_HANDLER(MoveHandler, OnMove, MoveEvent);

// On a component beside or above what is pressed: lets the press begin there, or drops it.
class PressFilter {
public:
    virtual ~PressFilter() = default;
    // `pressedHere` is the time of the last press of the same mouse, finger or key, by `Pointer::SecondsWatched`, if it
    // hit something at this place. Dropped presses don't count.
    virtual bool AcceptsPress(std::optional<double> pressedHere) const = 0;
};

namespace UiEvents {

// Whether the object may be pressed now, by the pointer, Return or a gamepad.
inline bool AcceptsPress(const Ref<SceneObject>& object, std::optional<double> pressedHere) {
    bool accepts = true;
    for (Ref<const SceneObject> above = object; above && accepts; above = above->Parent())
        above->ForEachEnabled<PressFilter>(
            [&](const PressFilter& filter) { accepts &= filter.AcceptsPress(pressedHere); });
    return accepts;
}

// True when a component of the object that is enabled and active handles such events.
template <class Handler>
bool Handles(const SceneObject& object) {
    for (const Ref<Handler>& handler : object.GetComponents<Handler>()) {
        if (dynamic_cast<const Component*>(handler.Get())->IsActiveAndEnabled())
            return true;
    }
    return false;
}

// To all components of one object that handle it, in their order. False when there was none.
//
//     UiEvents::Send(button, &SubmitHandler::OnSubmit, event);
template <class Handler, class Event, class Data>
    requires std::is_base_of_v<Event, Data>
bool Send(const Ref<SceneObject>& object, void (Handler::*handle)(Event&), Data& event) {
    if (!object)
        return false;
    bool isHandled = false;
    for (const Ref<Handler>& handler : object->GetComponents<Handler>()) {
        auto* component = dynamic_cast<Component*>(handler.Get());
        if (!component || !component->IsActiveAndEnabled())
            continue;
        isHandled = true;
        Guarded(component->Name(), [&] { (handler.Get()->*handle)(event); });
    }
    return isHandled;
}

// The object itself, or the first one above it that handles such events.
template <class Handler>
Ref<SceneObject> FindHandler(Ref<SceneObject> object) {
    while (object && !Handles<Handler>(*object))
        object = object->Parent();
    return object;
}

// To the first object that handles it, from `object` upwards; answers that one.
template <class Handler, class Event, class Data>
    requires std::is_base_of_v<Event, Data>
Ref<SceneObject> SendUp(const Ref<SceneObject>& object, void (Handler::*handle)(Event&), Data& event) {
    Ref<SceneObject> handler = FindHandler<Handler>(object);
    Send(handler, handle, event);
    return handler;
}

}  // namespace UiEvents
