/*
 * Measures a wait on the clock of Pointer::SecondsWatched: Await stores its reading, and
 * HasBeenSeen compares the time since then with one of two thresholds.
 */
#include "ui/controls/FirstLook.h"

#include "engine/ui/CanvasGroup.h"

DESCRIBE(FirstLook, _awaitsWhenShown, _awaitsLonger);

void FirstLook::Enabled() {
    if (!_awaitsWhenShown)
        return;
    _isFadingIn = true;
    Await();
}

void FirstLook::EachFrame() {
    if (!_isFadingIn)
        return;
    // Moves the start along in each frame of the fade, so the wait counts from the frame that
    // finds an alpha of at least 0.5.
    Await();
    _isFadingIn = CanvasGroup::Over(Object()).Alpha < 0.5f;
}

void FirstLook::Await() {
    _awaitingSince = Pointer::SecondsWatched();
}

bool FirstLook::HasBeenSeen() const {
    return Pointer::SecondsWatched() - _awaitingSince >=
           (_awaitsLonger ? Pointer::SecondsToReach : Pointer::SecondsToLook);
}
