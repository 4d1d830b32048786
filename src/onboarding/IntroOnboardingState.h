#pragma once

#include "app/State.h"

// What a new player sees first.
// STAND-IN
class IntroOnboardingState : public State {
    DESCRIBED(IntroOnboardingState, State)

private:
    void Enabled() override { ChangeState("MainMenu"); }
};
