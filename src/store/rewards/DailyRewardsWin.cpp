#include "store/rewards/DailyRewardsWin.h"

#include "ui/windows/WinManager.h"

DESCRIBE(DailyRewardsWin) {}

void DailyRewardsWin::ClaimReward() {
    WinManager::Instance()->DestroyWindow(Name());
    OnRewardClaimed();
}
