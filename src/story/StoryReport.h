#pragma once

#include <vector>

#include "engine/Routine.h"
#include "services/core/ResultCode.h"
#include "services/features/progress/Rewards.h"
#include "services/features/progress/StoryPlace.h"

// Tells the backend what the player has seen or chosen. It is done when that failed, or with the first list of progress
// that was asked for after the answer: an earlier one does not know of the step yet.
class StoryReport final : public AsyncOperation {
public:
    static Ptr<StoryReport> OfIntro(const StoryPlace& place, int32_t cinematicId);
    static Ptr<StoryReport> OfEnding(const StoryPlace& place, int32_t cinematicId);
    static Ptr<StoryReport> OfChoice(const StoryPlace& place, const ChapterEvent& event, DialogueModalType type,
                                     int32_t choiceIndex);

    bool IsDone() const override { return _stage != Stage::Waiting; }
    // True when the player's newest progress shows the step.
    bool IsConfirmed() const { return _stage == Stage::Confirmed; }
    bool IsRefused() const { return _stage == Stage::Refused; }
    // Why the report has failed, for the log.
    std::string Failure() const { return IsRefused() ? ToString(_code) : "no list of campaigns"; }
    // Rewards of the step, which wait at the backend until they are claimed.
    const std::vector<RewardDescription>& Rewards() const { return _rewards; }

private:
    enum class Stage : uint8_t { Waiting, Confirmed, Refused, WithoutList };

    template <class Post>
    static Ptr<StoryReport> Send(Post post);

    Stage _stage = Stage::Waiting;
    ResultCode _code = ResultCode::Ok;
    std::vector<RewardDescription> _rewards;
};

// What a story has granted and the player has not claimed. Other rewards are left to other screens.
std::vector<RewardId> UnclaimedCampaignRewards(const std::vector<RewardDescription>& descriptions);
