#pragma once

#include "ui/controls/FirstLook.h"

// On a button that costs something: takes its first press only after half a second without any, so that a quick
// player's next click does not buy or melt what they have not seen yet. It waits longer where the player has just
// pressed something else. Escape and Back need no such rest, and ask `HasBeenSeen`.
class StillHands : public FirstLook, public PointerEnterHandler {
    DESCRIBED(StillHands, FirstLook)

public:
    // A hand needs up to a second to go where the player has looked. So long waits what comes by itself or late, and
    // what nobody can bring back.
    static constexpr double SecondsOnWay = 1;
    void SetSecondsToReach(double seconds) { _secondsToReach = seconds; }
    bool AcceptsPress() const override;
    // The player has changed what the button does, and so has seen it: such presses do not put it off.
    void TakeAsSeen();

private:
    void Disabled() override;
    void OnPointerEnter(PointerEvent& event) override;

    double _secondsToReach = Pointer::SecondsToRest;

    bool _liesAtLastPress = false;
    Vector2 _mouseAtEntry;
    bool _hasBeenTouched = false;
};
