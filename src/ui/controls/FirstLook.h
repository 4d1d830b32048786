#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/UiEvents.h"

// On a choice that cannot be taken back, and that opens or changes under a busy pointer: takes only presses of somebody
// who has seen it. A row of quick presses is for what lay there when it began.
class FirstLook : public Component, public PressFilter {
    DESCRIBED(FirstLook, Component)

public:
    // Call it when other things have come to lie under the pointer. The player may look at them only later.
    void Await(double secondsUnseen = 0);
    // The player has changed what lies there, and so has seen it: such presses do not put it off.
    void TakeAsSeen();
    // For keys that press it from afar, such as Escape.
    bool HasBeenSeen() const;
    bool AcceptsPress() const override;
    void SetAwaitsLonger(bool awaitsLonger) { _awaitsLonger = awaitsLonger; }

protected:
    double SecondsToSee() const { return _awaitsLonger ? Pointer::SecondsToReach : Pointer::SecondsToLook; }
    bool AcceptsPressAfter(double secondsToSee) const;

private:
    void Enabled() override;
    void EachFrame() override;

    // Without it the wait begins only with `Await`: for a button that does not always appear where another was pressed.
    bool _awaitsWhenShown = true;
    // For what comes by itself or late, and for what nobody can bring back.
    bool _awaitsLonger = false;

    double _awaitingSince = 0;
    bool _isFadingIn = false;
};
