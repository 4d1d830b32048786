#include "ui/controls/StillHands.h"

#include <utility>

#include "engine/input/Mouse.h"

DESCRIBE(StillHands) {}

static bool IsSamePlace(Vector2 a, Vector2 b, int finger) {
    return (a - b).Length() < 2 * Pointer::DragDistance(finger);
}

bool StillHands::AcceptsPress() const {
    // A mouse that has moved since is aimed at the button.
    const bool rests = _liesAtLastPress && IsSamePlace(Mouse::Position(), _mouseAtEntry, Pointer::Mouse);
    return AcceptsPressAfter(rests ? Pointer::SecondsToReach : SecondsToSee());
}

void StillHands::Disabled() {
    _hasBeenTouched = false;
}

void StillHands::OnPointerEnter(PointerEvent& event) {
    // A finger comes anew with each press. Before its second one it has pressed this, and nothing else.
    if (event.IsFinger() && std::exchange(_hasBeenTouched, true))
        return;
    _liesAtLastPress = IsSamePlace(event.Position, event.PressPosition, event.Finger);
    _mouseAtEntry = Mouse::Position();
}
