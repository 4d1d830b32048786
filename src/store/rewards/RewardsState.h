#pragma once

#include "app/State.h"

class Rewards;

// Hands out what the player has earned.
// STAND-IN
class RewardsState : public State {
    DESCRIBED(RewardsState, State)

public:
    NESTED_ENUM(RewardDisplayMode, int32_t, Standard, SoloArena, VsArena, SeasonRollover, BalanceChange, Events, All);

    inline static ClassWide<RewardDisplayMode> DisplayMode;

    static bool ShouldEnterRewardsState(const Ref<Rewards>&, RewardDisplayMode) { return false; }

private:
    void Enabled() override { ChangeState("MainMenu"); }
};
