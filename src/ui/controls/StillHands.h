#pragma once

#include "engine/ui/UiEvents.h"

// On a button that opens or moves under a busy pointer: takes its first press only after half a second without any, so
// that a quick player's next click does not buy or melt what they have not seen yet.
class StillHands : public Component, public PressFilter {
    DESCRIBED(StillHands, Component)

public:
    // Begins by itself whenever its object appears. Call it when other things have come to lie under the pointer.
    void Await();
    bool AcceptsPress() const override;
    // For Escape and Back, which need no rest: they press no button that has only just appeared.
    bool HasBeenSeen() const;

private:
    void Enabled() override { Await(); }
    void EachFrame() override;

    bool _isAwaiting = false;
    double _lastPress = 0;
    double _awaitingSince = 0;
};
