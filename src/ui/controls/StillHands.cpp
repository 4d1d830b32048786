#include "ui/controls/StillHands.h"

#include "engine/input/InputEvents.h"
#include "engine/ui/Pointer.h"

DESCRIBE(StillHands) {}

static constexpr double SecondsToRest = 0.5;

static bool IsPress(const InputEvent& event) {
    return event.Kind == InputKind::MouseDown || event.Kind == InputKind::KeyDown ||
           (event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began);
}

void StillHands::Await() {
    _isAwaiting = true;
    _lastPress = _awaitingSince = Pointer::SecondsWatched();
}

bool StillHands::HasBeenSeen() const {
    return Pointer::SecondsWatched() - _awaitingSince >= SecondsToRest;
}

bool StillHands::AcceptsPress() const {
    return !_isAwaiting || Pointer::SecondsWatched() - _lastPress >= SecondsToRest;
}

// Presses outside its object count, too.
void StillHands::EachFrame() {
    if (!_isAwaiting || std::ranges::none_of(InputEvents::OfFrame(), &IsPress))
        return;
    _isAwaiting = !AcceptsPress();
    _lastPress = Pointer::SecondsWatched();
}
