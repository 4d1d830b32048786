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
    Await();
    _isFadingIn = CanvasGroup::Over(Object()).Alpha < 0.5f;
}

void FirstLook::Await(double secondsUnseen) {
    _awaitingSince = Pointer::SecondsWatched() + secondsUnseen;
}

void FirstLook::TakeAsSeen() {
    if (HasBeenSeen())
        _awaitingSince = -Pointer::SecondsToReach;
}

bool FirstLook::HasBeenSeen() const {
    return Pointer::SecondsWatched() - _awaitingSince >= SecondsToSee();
}

bool FirstLook::AcceptsPress() const {
    return AcceptsPressAfter(SecondsToSee());
}

bool FirstLook::AcceptsPressAfter(double secondsToSee) const {
    const double seenBefore = Pointer::RowOfPressesBegan() - _awaitingSince;
    // Whoever came a little too soon and presses on and on means it.
    const bool insists = seenBefore > 0 && Pointer::SecondsWatched() - _awaitingSince >= 2 * secondsToSee;
    return seenBefore >= secondsToSee || insists;
}
