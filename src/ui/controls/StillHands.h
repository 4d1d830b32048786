#pragma once

#include "ui/controls/FirstLook.h"

// On a button that costs something: takes no press that may have been on its way when it appeared, nor one of a row
// that began before, so that a quick player does not buy or melt what they have not seen yet. It waits longer where the
// player has just pressed something else. Escape and Back need no such rest, and ask `HasBeenSeen`.
class StillHands : public FirstLook, public PointerEnterHandler {
    DESCRIBED(StillHands, FirstLook)

public:
    bool AcceptsPress() const override;
    // The player has changed what the button does, and so has seen it: such presses do not put it off.
    void TakeAsSeen();

private:
    void Disabled() override;
    void OnPointerEnter(PointerEvent& event) override;

    // A hand needs up to a second to go where the player has looked.
    double _secondsToReach = 1;

    bool _liesAtLastPress = false;
    Vector2 _mouseAtEntry;
    bool _hasBeenTouched = false;
};
