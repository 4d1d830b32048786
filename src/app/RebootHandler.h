#pragma once

#include "engine/Component.h"

// Starts the client anew without leaving the process: forgets the session and what the last matches left, and goes back
// to the first scene.
class RebootHandler : public Component {
    DESCRIBED(RebootHandler, Component)

private:
    void Created() override;
    static void LoadFirstScene();
};
