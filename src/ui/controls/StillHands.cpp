/*
 * Refuses a press too soon after one made here before this button was awaited, and otherwise
 * leaves the answer to HasBeenSeen.
 */
#include "ui/controls/StillHands.h"

DESCRIBE(StillHands) {}

bool StillHands::AcceptsPress(std::optional<double> pressedHere) const {
    const bool wasForThingBefore = pressedHere && *pressedHere <= AwaitingSince();
    if (wasForThingBefore && Pointer::SecondsWatched() - *pressedHere < Pointer::SecondsToReach)
        return false;
    return HasBeenSeen();
}
