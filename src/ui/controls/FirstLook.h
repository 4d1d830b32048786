#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/UiEvents.h"

// On a choice that cannot be taken back, and that opens or changes under a busy pointer: takes presses once it has been
// seen for a moment. A row of quick presses that began before is for what lay there then, however long it goes on.
class FirstLook : public Component, public PressFilter {
    DESCRIBED(FirstLook, Component)

public:
    // Call it when other things have come to lie under the pointer.
    void Await();
    bool HasBeenSeen() const;
    bool AcceptsPress() const override;

protected:
    double AwaitingSince() const { return _awaitingSince; }
    void EndWait();

private:
    void Enabled() override;
    void EachFrame() override;

    // Without it the wait begins only with `Await`: for a button that does not always appear where another was pressed.
    bool _awaitsWhenShown = true;
    // For so long it has to be seen. Shorter for what a player meets many times than for what has to be read.
    float _secondsToSee = Pointer::SecondsToRest;

    double _awaitingSince = 0;
    bool _isFadingIn = false;
};
