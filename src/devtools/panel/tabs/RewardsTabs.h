/*
 * Declares a tab with three separate pages, each keeping its own scroll position between passes,
 * and the two claim pages also their last result.
 */
#pragma once

#include <optional>
#include <vector>

#include "devtools/panel/tabs/PanelTab.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/progress/Rewards.h"

namespace PanelTabs {

// What waits to be claimed: rewards, the daily ones, and quests.
class RewardsTabs : PanelTab {
public:
    using PanelTab::PanelTab;

    void DrawGUIRewards();
    void DrawGUIDailyRewards();
    void DrawGUIQuests();

private:
    void DrawPendingRewards();
    void Claim(const std::vector<RewardId>& passes);
    void DrawCalendar();

    Vector2 _rewardsScrollPos;
    // Replaced as a whole by each answer to Claim; empty when the answer holds no results.
    std::vector<AcceptRewardResult> _lastRewardResult;
    Vector2 _dailyRewardsScrollPos;
    std::optional<DailyRewards::AcceptRewardResult> _lastDailyRewardResult;
    Vector2 _questScroll;
};

}  // namespace PanelTabs
