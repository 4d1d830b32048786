#pragma once

#include <functional>

#include "engine/Component.h"

// The calendar of daily rewards.
// STAND-IN
class DailyRewardsWin : public Component {
    DESCRIBED(DailyRewardsWin, Component)

public:
    // When the player dismisses the window.
    std::function<void()> OnRewardClaimed;

    void ClaimReward();
};
