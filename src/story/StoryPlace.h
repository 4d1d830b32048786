#pragma once

#include <vector>

#include "config/modes/Campaign.h"
#include "config/modes/CinematicData.h"
#include "services/features/progress/CampaignProgress.h"

// A chapter of a story at one difficulty. It holds only ids, so that it outlives the lists of progress.
struct StoryPlace {
    int32_t CampaignId = 0;
    int32_t ActId = 0;
    int32_t ChapterId = 0;
    bool IsMastery = false;

    StoryPlace At(int32_t actId, int32_t chapterId) const { return {CampaignId, actId, chapterId, IsMastery}; }

    // --- Content; none for unknown ids ---

    Ptr<Campaign> FindCampaign() const;
    Ptr<Act> FindAct() const;
    Ptr<Chapter> FindChapter() const;

    // --- The player's records; none while locked ---

    Ptr<IUserCampaignData> UserCampaign() const;
    const IUserActData* UserAct() const;
    const IUserChapterData* UserChapter() const;
    const IUserChapterEventData* UserEvent(const ChapterEvent& event) const;

    bool IsComplete() const;
    bool IsComplete(const ChapterEvent& event) const;
    bool HasIntroBeenShown() const;
    bool HasEndingBeenShown(int32_t cinematicId) const;
    bool HasNewEnding() const;
    static constexpr int32_t AnyChoice = -1;
    bool HasChoiceBeenMade(const ChapterEvent& event, DialogueModalType type, int32_t choiceIndex) const;

    int32_t CinematicToLaunch(DialogueModalType type) const;
    std::vector<int32_t> SeenCinematics(DialogueModalType type) const;
    // The furthest chapter that is unlocked in the same campaign.
    StoryPlace HighestUnlocked() const;
    ChapterEventOutcome IntroChoice(const ChapterEvent& event, int32_t choiceIndex) const;

    friend bool operator==(const StoryPlace&, const StoryPlace&) = default;
};

Ptr<CinematicData> FindCinematic(int32_t cinematicId);
inline bool IsMatch(const Ptr<ChapterEvent>& event) {
    return !event->GatedScenarios.empty();
}
bool HasMatch(const Chapter& chapter);
