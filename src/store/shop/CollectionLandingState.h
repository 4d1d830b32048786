#pragma once

#include "app/State.h"

// The way to cards and packs.
// STAND-IN
class CollectionLandingState : public State {
    DESCRIBED(CollectionLandingState, State)

private:
    void Enabled() override { ChangeState("MainMenu"); }
};
