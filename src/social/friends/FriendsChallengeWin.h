#pragma once

#include "engine/Component.h"

// The options of a challenge, shown inside the standard dialog.
class FriendsChallengeWin : public Component {
    DESCRIBED(FriendsChallengeWin, Component)

private:
    void Created() override;
    void Enabled() override;

    Ref<Toggle> _allowTurnTimerToggle;
};
