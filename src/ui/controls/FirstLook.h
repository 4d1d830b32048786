#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/UiEvents.h"

// On a choice that cannot be taken back: takes presses once it has been in sight for a moment. One that comes sooner
// was meant for what lay there before. It does nothing, and puts nothing off.
//
// It is for choices that follow each other at one place, as in a draft. What else costs, destroys or decides has
// `StillHands`. A button that does neither needs none of them.
class FirstLook : public Component, public PressFilter {
    DESCRIBED(FirstLook, Component)

public:
    // Call it when other things have come to lie under the pointer, or the button means something else now.
    void Await();
    // Also for keys that press it from afar, such as Escape.
    bool HasBeenSeen() const;
    bool AcceptsPress(std::optional<double>) const override { return HasBeenSeen(); }
    void SetAwaitsLonger(bool awaitsLonger) { _awaitsLonger = awaitsLonger; }

protected:
    double AwaitingSince() const { return _awaitingSince; }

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
