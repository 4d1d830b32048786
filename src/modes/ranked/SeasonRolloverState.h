#pragma once

#include "app/State.h"

// The end of a ranked season.
// STAND-IN
class SeasonRolloverState : public State {
    DESCRIBED(SeasonRolloverState, State)

public:
    struct Status {
        bool shouldDoSeasonRollover = false;
        bool shouldEnterState = false;
    };
    static Status CheckSeasonRolloverStatus() { return {}; }

private:
    void Enabled() override { ChangeState("MainMenu"); }
};
