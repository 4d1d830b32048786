/*
 * Answers questions about one chapter by passing the stored ids on to CampaignService. No answer
 * is kept here, so a place that was held across a refresh reads whatever the service has at the
 * moment of the call. The player's act, chapter and event records are looked up from UserCampaign,
 * and IsMastery goes along to select the difficulty.
 */
#include "story/StoryPlace.h"

#include <algorithm>

#include "config/GameManager.h"
#include "services/features/progress/CampaignService.h"

Ptr<Campaign> StoryPlace::FindCampaign() const {
    return CampaignService::FindCampaign(CampaignId);
}

Ptr<Act> StoryPlace::FindAct() const {
    return CampaignService::FindAct(CampaignId, ActId);
}

Ptr<Chapter> StoryPlace::FindChapter() const {
    return CampaignService::FindChapter(CampaignId, ActId, ChapterId);
}

Ptr<IUserCampaignData> StoryPlace::UserCampaign() const {
    return CampaignService::GetUserCampaignData(CampaignId);
}

// The raw pointer owns nothing and leads into the player's records, as do those of UserChapter and
// UserEvent. Read it at once and ask again after a refresh, rather than storing it.
const IUserActData* StoryPlace::UserAct() const {
    return CampaignService::FindUserAct(UserCampaign().Get(), ActId, IsMastery);
}

const IUserChapterData* StoryPlace::UserChapter() const {
    return CampaignService::FindUserChapter(UserCampaign().Get(), ActId, ChapterId, IsMastery);
}

const IUserChapterEventData* StoryPlace::UserEvent(const ChapterEvent& event) const {
    return CampaignService::FindUserEvent(UserCampaign().Get(), ActId, ChapterId, event.ResourceId.Id, IsMastery);
}

bool StoryPlace::IsComplete() const {
    return CampaignService::IsChapterComplete(CampaignId, ActId, ChapterId, IsMastery);
}

// An event without a record counts as not complete, so callers need no null check of their own.
bool StoryPlace::IsComplete(const ChapterEvent& event) const {
    const IUserChapterEventData* record = UserEvent(event);
    return record && record->isComplete;
}

bool StoryPlace::HasIntroBeenShown() const {
    return CampaignService::HasChapterIntroBeenShown(CampaignId, ActId, ChapterId, IsMastery);
}

bool StoryPlace::HasEndingBeenShown(int32_t cinematicId) const {
    return CampaignService::HasChapterEndingBeenShown(CampaignId, ActId, ChapterId, cinematicId, IsMastery);
}

bool StoryPlace::HasNewEnding() const {
    return CampaignService::ChapterHasNewEndingCinematicToShow(CampaignId, ActId, ChapterId, IsMastery);
}

bool StoryPlace::HasChoiceBeenMade(const ChapterEvent& event, DialogueModalType type, int32_t choiceIndex) const {
    return CampaignService::HasChapterEventModalChoiceBeenMade(CampaignId, ActId, ChapterId, event.ResourceId.Id,
                                                               IsMastery, type, choiceIndex);
}

int32_t StoryPlace::CinematicToLaunch(DialogueModalType type) const {
    return CampaignService::GetChapterCinematicIdToLaunch(CampaignId, ActId, ChapterId, IsMastery, type);
}

std::vector<int32_t> StoryPlace::SeenCinematics(DialogueModalType type) const {
    return CampaignService::GetSeenChapterCinematics(CampaignId, ActId, ChapterId, IsMastery, type);
}

// The ids start at act 0 and chapter 0 and are filled in through references. Without content or
// progress they stay 0, while the campaign and the difficulty are those of this place.
StoryPlace StoryPlace::HighestUnlocked() const {
    StoryPlace highest = At(0, 0);
    if (FindCampaign() && UserCampaign())
        CampaignService::GetHighestUnlockedActAndChapterId(*FindCampaign(), *UserCampaign(), IsMastery, highest.ActId,
                                                           highest.ChapterId);
    return highest;
}

// Builds the outcome as a value and records nothing. StoryState uses it to find the scenario for
// an answer that has just been given.
ChapterEventOutcome StoryPlace::IntroChoice(const ChapterEvent& event, int32_t choiceIndex) const {
    return {{}, {ActId}, {ChapterId}, {event.ResourceId.Id}, DialogueModalType::Intro, choiceIndex};
}

Ptr<CinematicData> FindCinematic(int32_t cinematicId) {
    return FindById(GameManager::Instance().Config->Cinematics, cinematicId);
}

// A chapter without events has no match, since any_of is false for an empty list.
bool HasMatch(const Chapter& chapter) {
    return std::ranges::any_of(chapter.ChapterEvents, &IsMatch);
}
