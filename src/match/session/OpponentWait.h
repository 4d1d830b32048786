#pragma once

#include "engine/SceneObject.h"

class UIPopupWindow;

// Lets the player leave a match to which nobody else comes, while the host still waits.
class OpponentWait : public Component {
    DESCRIBED(OpponentWait, Component)

private:
    void Created() override;
    Routine OfferToLeave();
    static void Leave();

    RoutineHandle _offering;
    bool _hasBegun = false;
};
