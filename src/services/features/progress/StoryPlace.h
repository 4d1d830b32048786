/*
 * Names a chapter by its ids and finds the content and the player's records for it anew on each
 * call. Content is walked from campaign to act to chapter, and a step that finds nothing ends the
 * walk with null. The records start from the player's data for the campaign instead.
 */
#pragma once

#include <algorithm>

#include "config/GameManager.h"
#include "services/features/progress/CampaignService.h"

// A chapter of a story at one difficulty. It holds only ids, so that it outlives the lists of progress.
struct StoryPlace {
    int32_t CampaignId = 0;
    int32_t ActId = 0;
    int32_t ChapterId = 0;
    bool IsMastery = false;

    StoryPlace At(int32_t actId, int32_t chapterId) const { return {CampaignId, actId, chapterId, IsMastery}; }

    // --- Content; none for unknown ids ---

    Ptr<Campaign> FindCampaign() const { return CampaignService::FindCampaign(CampaignId); }
    Ptr<Act> FindAct() const {
        Ptr<Campaign> campaign = FindCampaign();
        return campaign ? FindById(campaign->Acts, ActId) : nullptr;
    }
    Ptr<Chapter> FindChapter() const {
        Ptr<Act> act = FindAct();
        return act ? FindById(act->Chapters, ChapterId) : nullptr;
    }

    // --- The player's records; none while locked ---

    Ptr<IUserCampaignData> UserCampaign() const { return CampaignService::GetUserCampaignData(CampaignId); }
    // The result does not own the record, and the Ptr from UserCampaign() is gone when this
    // returns, so use it at once instead of storing it.
    const IUserActData* UserAct() const { return CampaignService::FindUserAct(UserCampaign().Get(), ActId, IsMastery); }
    const IUserChapterData* UserChapter() const {
        return CampaignService::FindUserChapter(UserCampaign().Get(), *this);
    }
    const IUserChapterEventData* UserEvent(const ChapterEvent& event) const {
        return CampaignService::FindUserEvent(UserCampaign().Get(), *this, event.ResourceId.Id);
    }

    // An event without a record counts as not complete.
    bool IsComplete(const ChapterEvent& event) const {
        const IUserChapterEventData* record = UserEvent(event);
        return record && record->isComplete;
    }

    // The furthest chapter that is unlocked in the same campaign.
    StoryPlace HighestUnlocked() const {
        // Both are dereferenced in the call, so both must be there. Otherwise the result keeps
        // campaign and difficulty, with act and chapter 0.
        return FindCampaign() && UserCampaign()
                   ? CampaignService::GetHighestUnlockedActAndChapterId(*FindCampaign(), *UserCampaign(), IsMastery)
                   : At(0, 0);
    }
    ChapterEventOutcome IntroChoice(const ChapterEvent& event, int32_t choiceIndex) const {
        return {.Act = {ActId},
                .Chapter = {ChapterId},
                .ChapterEvent = {event.ResourceId.Id},
                .ModalType = DialogueModalType::Intro,
                .ModalChoiceIndex = choiceIndex};
    }

    // Compares all four fields, so the same chapter with the other IsMastery is a different place.
    friend bool operator==(const StoryPlace&, const StoryPlace&) = default;
};

inline Ptr<CinematicData> FindCinematic(int32_t cinematicId) {
    return FindById(GameManager::Instance().Config->Cinematics, cinematicId);
}
// The event must not be null; HasMatch passes a chapter's events here without a check.
inline bool IsMatch(const Ptr<ChapterEvent>& event) {
    return !event->GatedScenarios.empty();
}
inline bool HasMatch(const Chapter& chapter) {
    return std::ranges::any_of(chapter.ChapterEvents, &IsMatch);
}
