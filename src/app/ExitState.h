#pragma once

#include "engine/Routine.h"
#include "menu/State.h"

// Leads from the menus to a match that is ready. The machine goes with the menus' scene.
class ExitState : public State {
    DESCRIBED(ExitState, State)

private:
    void Enabled() override;
    Routine Leave();
    static bool IsMatchThere();
    static void LoadMatchScene();
};
