#pragma once

#include "engine/ui/UiEvents.h"

// One button of the mouse or one finger: what follows from a press until its release.
class PointerPress {
public:
    // The events tell where the pointer is now. A press that is for nobody still stops and pulls a list.
    void Begin(const PointerEvent& pointer, bool isForNobody);
    void Move(const PointerEvent& pointer);
    void End(const PointerEvent& pointer, bool isCancelled);

    // Held on this object, but the release will be no click.
    bool PreventsClickOn(const SceneObject& object) const {
        return _isHeld && !_mayClick && _event.Pressed.Get() == &object;
    }

    bool IsHeldOn(const SceneObject& object) const {
        return _isHeld && _event.Under && _event.Under->IsOrLiesUnder(object);
    }
    // How long ago the latest press began.
    double SecondsHeld() const;
    // The release will be no click.
    void Spend() { _mayClick = false; }

private:
    void PressDown();
    Ref<SceneObject> FindDragged(bool isPressed) const;
    void Follow(const PointerEvent& pointer);
    // Each handler's event starts unused; answers what became of it.
    template <class Handler>
    PointerEvent Send(const Ref<SceneObject>& object, void (Handler::*handle)(PointerEvent&)) const {
        PointerEvent event = _event;
        UiEvents::Send(object, handle, event);
        return event;
    }
    int CountClick();

    PointerEvent _event;
    Ref<SceneObject> _clickHandler;
    bool _isHeld = false;
    bool _isDragging = false;
    // The press has moved as far as `Pointer::DragDistance`, wherever it is now.
    bool _isFar = false;
    bool _mayClick = false;
    // By `Pointer::SecondsWatched`, so that a long frame makes no hold of a tap.
    double _beganAt = 0;

    double _lastPress = -1;
    Ref<SceneObject> _lastHandler;
    int _clicks = 0;
};
