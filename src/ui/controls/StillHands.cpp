#include "ui/controls/StillHands.h"

#include "engine/GameTime.h"
#include "engine/input/InputEvents.h"

DESCRIBE(StillHands) {}

static constexpr double SecondsToRest = 0.5;

static bool IsPress(const InputEvent& event) {
    return event.Kind == InputKind::MouseDown || event.Kind == InputKind::KeyDown ||
           (event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began);
}

void StillHands::Await() {
    _isAwaiting = true;
    _lastPress = _awaitingSince = GameTime::RealSinceStart();
}

bool StillHands::HasBeenSeen() const {
    return GameTime::RealSinceStart() - _awaitingSince >= SecondsToRest;
}

bool StillHands::AcceptsPress() const {
    return !_isAwaiting || GameTime::RealSinceStart() - _lastPress >= SecondsToRest;
}

// Presses outside its object count, too.
void StillHands::EachFrame() {
    if (!_isAwaiting || std::ranges::none_of(InputEvents::OfFrame(), &IsPress))
        return;
    _isAwaiting = !AcceptsPress();
    _lastPress = GameTime::RealSinceStart();
}
