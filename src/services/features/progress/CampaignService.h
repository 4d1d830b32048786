#pragma once

#include "config/modes/Campaign.h"
#include "services/features/matches/MatchCampaignDesc.h"
#include "services/features/progress/Campaign.h"

struct StoryPlace;

// Joins the stories of content with the player's progress in them. Nothing is kept: every answer is that of the content
// and of the newest progress list, and what is missing in either counts as not reached. All ids are those of
// UniqueResourceId.
namespace CampaignService {

// --- Content ---

// None for an unknown id. A StoryPlace finds its act and its chapter.
Ptr<Campaign> FindCampaign(int32_t campaignId);

// The id of the campaign that holds the event.
UniqueResourceId GetCampaignId(int32_t chapterEventId);
// Empty for an unknown event.
MatchCampaignDesc GetMatchCampaignDesc(int32_t chapterEventId, bool isMastery);
// Unique names. What is not found leaves its text and those after it as they were.
void GetCampaignNameInfo(const StoryPlace& place, std::string& campaignName, std::string& actName,
                         std::string& chapterName);
bool DoesChapterHaveIntroModal(const StoryPlace& place);

// --- Progress ---

// None when the player does not own the campaign.
Ptr<IUserCampaignData> GetUserCampaignData(int32_t campaignId);
// None for what is still locked, and without a campaign. The next list replaces these records: do not keep them.
const IUserActData* FindUserAct(const IUserCampaignData* campaign, int32_t actId, bool isMastery);
const IUserChapterData* FindUserChapter(const IUserCampaignData* campaign, const StoryPlace& place);
const IUserChapterEventData* FindUserEvent(const IUserCampaignData* campaign, const StoryPlace& place,
                                           int32_t chapterEventId);

bool IsChapterComplete(const StoryPlace& place);
// By another list than the newest one.
bool IsChapterComplete(const StoryPlace& place, const UserCampaigns& userData);
bool IsChapterComplete(const Chapter& chapter, const StoryPlace& place, const UserCampaigns& userData);
// True once the last chapter of its last act is complete.
bool IsCampaignComplete(int32_t campaignId, bool isMastery = false);

bool IsActMasterDifficultyUnlocked(int32_t campaignId, int32_t actId);
// Only after everything in the normal version of the act.
bool IsUserAllowedToPlayMasteryAct(int32_t campaignId, int32_t actId);

// Both 0 when none is unlocked.
StoryPlace GetHighestUnlockedActAndChapterId(const Campaign& campaignContent, const IUserCampaignData& userCampaignData,
                                             bool isMastery);
int32_t GetHighestUnlockedChapterId(const Campaign& campaignContent, const IUserCampaignData& userCampaignData,
                                    int32_t actId, bool isMastery);

bool HasChapterIntroBeenShown(const StoryPlace& place);
bool HasAnyChapterEndingBeenShown(const StoryPlace& place);
bool HasChapterEndingBeenShown(const StoryPlace& place, int32_t cinematicId);
std::vector<int32_t> GetSeenChapterCinematics(const StoryPlace& place, DialogueModalType modalType);
// Also true when there is no film to show: callers look for it, and find none.
bool ChapterHasNewEndingCinematicToShow(const StoryPlace& place);
// As `newChoiceIndex` it asks whether the player has answered at all.
constexpr int32_t AnyChoice = -1;
bool HasChapterEventModalChoiceBeenMade(const StoryPlace& place, int32_t chapterEventId, DialogueModalType modalType,
                                        int32_t newChoiceIndex);

// --- What the player does ---

// The progress list changes once the backend has answered.
using Success = VantorServices::Campaign::Success;
using Failure = VantorServices::Campaign::Failure;
void OnChapterIntroShown(const StoryPlace& place, int32_t cinematicId, Success success, Failure failure);
void OnChapterEndingShown(const StoryPlace& place, int32_t cinematicId, Success success, Failure failure);
void OnChapterEventModalOptionChosen(const StoryPlace& place, int32_t chapterEventResourceId,
                                     DialogueModalType modalType, int32_t choiceIndex, Success success,
                                     Failure failure);

// --- Gates ---

// The pending choice is an answer that the player has just given and the backend does not know yet; it counts in place
// of the stored one.
bool AreAllOutcomeRequirementsFulfilled(const std::vector<ChapterEventOutcome>& outcomes, bool isMastery,
                                        const Ptr<IUserCampaignData>& userCampaignData,
                                        const ChapterEventOutcome* pendingModalChoiceOutcome = nullptr);

// The first scenario or film whose requirements are fulfilled; 0: none.
int32_t GetScenarioIdToLaunch(int32_t campaignId, bool isMastery, const ChapterEvent& chapterEvent,
                              const ChapterEventOutcome* pendingModalChoiceOutcome = nullptr);
int32_t GetChapterCinematicIdToLaunch(const StoryPlace& place, DialogueModalType modalType);
int32_t GetPostRewardChoiceCinematicIdToPlay(int32_t campaignId, bool isMastery, const Chapter& chapterContent,
                                             const ChapterEventOutcome& pendingModalChoiceOutcome);

}  // namespace CampaignService
