/*
 * Shows the player's progress towards the next gold for victories as a row of checks that fills
 * and starts again. `UpdateUi` adds up the wins from the profile, works out which check the latest
 * win belongs to, and animates that one while the earlier ones simply appear. The reward follows a
 * little later.
 */
#include "modes/ranked/BattleVictoriesWin.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "services/core/ProfileRecords.h"
#include "services/features/progress/RewardRecords.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/ranks/Ranks.h"

// Adds up the wins of three separate ratings. A mode without a rating adds nothing.
static size_t CountWins(const ProfileStruct& profile) {
    int32_t wins = 0;
    for (const char* mode : {RankLadders::RANKED_PVP, RankLadders::LEGEND, "unrankedPvP"}) {
        if (const ProfileRating* rating = Ranks::FindRating(profile.ratings, mode))
            wins += rating->wins;
    }
    return static_cast<size_t>(wins);
}

static bool IsGoldOfMatch(const RewardDescription& reward) {
    return reward.source == RewardSource::Game &&
           std::ranges::any_of(reward.rewardPasses, [](const auto& pass) { return pass.gold > 0; });
}

DESCRIBE(BattleVictoriesWin, _checks, _bagReward, _rewardsContainer, _goldLbl);

// With three checks, 4 wins give (4 + 3 - 1) % 3 = 0, so only the first is lit, and 6 wins give 2,
// which lights all. There must be at least one check, because the code divides by their number.
void BattleVictoriesWin::UpdateUi(const ProfileStruct& profile, const std::vector<RewardDescription>& rewards) {
    constexpr float CheckDelay = 0.75f, RewardDelay = 1.2f;
    // The check of the win that has just been counted.
    size_t newest = (CountWins(profile) + _checks.size() - 1) % _checks.size();
    // The win that completes the row may itself bring the day's gold to the limit. The bag still
    // shows then, because this win was paid.
    bool isPaidNow = newest + 1 == _checks.size() && std::ranges::any_of(rewards, IsGoldOfMatch);
    _bagReward->SetActive(profile.dailyGold < MostDailyGold || isPaidNow);
    for (size_t i = 0; i < _checks.size(); i++)
        _checks[i]->Object().SetActive(i <= newest);
    PlayCheckAnimation(*_checks[newest], CheckDelay);
    AnimationUtils::PlayStandardInAnimation(*_rewardsContainer, {.Delay = RewardDelay});
}

void BattleVictoriesWin::ShowGold(const std::string& line) {
    _goldLbl->Object().SetActive(true);
    _goldLbl->SetText(line);
}

// The check falls from five times its size, and the sound comes when it lands. With a delay of
// 0.75 seconds that is after 1.1 seconds, just before the reward comes in at 1.2.
void BattleVictoriesWin::PlayCheckAnimation(Image& check, float delay) {
    constexpr float SecondsToFall = 0.35f;
    check.SetAlpha(0);
    check.Transform().SetLocalScale({5, 5, 1});
    Tween::Scale(check.Transform(), {0.9f, 0.9f, 1},
                 {.Seconds = SecondsToFall, .Delay = delay, .Curve = Curve::EaseIn});
    Tween::Scale(check.Transform(), {1.5f, 1.5f, 1},
                 {.Seconds = 0.25f, .Delay = delay + SecondsToFall, .Curve = Curve::EaseOutBack, .OnBegin = [] {
                      AudioPlaybackManager::PlayFxSfxAudio("victory_check", 0);
                  }});
    Tween::Colour(check, Colour(), {.Seconds = 0.3f, .Delay = delay});
}
