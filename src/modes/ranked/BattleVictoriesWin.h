#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

struct ProfileStruct;
struct RewardDescription;

// Counts wins against other players in threes, each of which brings gold.
class BattleVictoriesWin : public Component {
    DESCRIBED(BattleVictoriesWin, Component)

public:
    // Victories bring no more gold than this in a day.
    static constexpr int32_t MostDailyGold = 180;

    // To be called after a win, with what the backend says then.
    void UpdateUi(const ProfileStruct& profile, const std::vector<RewardDescription>& rewards);
    // What this win has brought by itself, or why it has not, below the checks.
    void ShowGold(const std::string& line);

private:
    static void PlayCheckAnimation(Image& check, float delay);

    std::vector<Ref<Image>> _checks;
    Ref<SceneObject> _bagReward;
    Ref<SceneObject> _rewardsContainer;
    Ref<Label> _goldLbl;
};
