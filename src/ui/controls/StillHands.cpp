#include "ui/controls/StillHands.h"

#include <utility>

#include "engine/input/Mouse.h"
#include "engine/ui/Pointer.h"

DESCRIBE(StillHands, _secondsToReach);

static bool IsSamePlace(Vector2 a, Vector2 b, int finger) {
    return (a - b).Length() < 2 * Pointer::DragDistance(finger);
}

// Presses outside its object count, too.
bool StillHands::AcceptsPress() const {
    constexpr double SecondsToRead = 1.2;
    const double seenBefore = Pointer::RowOfPressesBegan() - AwaitingSince();
    // A mouse that has moved since is aimed at the button.
    if (_liesAtLastPress && IsSamePlace(Mouse::Position(), _mouseAtEntry, Pointer::Mouse))
        return seenBefore >= SecondsToRead;
    // Whoever came a little too soon and presses on and on means it.
    const bool insists =
        seenBefore >= Pointer::SecondsToRest && Pointer::SecondsWatched() - AwaitingSince() >= 2 * _secondsToReach;
    return seenBefore >= _secondsToReach || insists;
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

void StillHands::TakeAsSeen() {
    if (HasBeenSeen())
        EndWait();
}
