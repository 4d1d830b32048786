#pragma once

#include "config/modes/Campaign.h"
#include "services/features/matches/MatchCampaignDesc.h"
#include "services/features/progress/Campaign.h"

// Joins the stories of content with the player's progress in them. Nothing is kept: every answer is that of the content
// and of the newest progress list, and what is missing in either counts as not reached. All ids are those of
// UniqueResourceId.
namespace CampaignService {

// --- Content ---

// None for unknown ids.
Ptr<Campaign> FindCampaign(int32_t campaignId);
Ptr<Act> FindAct(int32_t campaignId, int32_t actId);
Ptr<Chapter> FindChapter(int32_t campaignId, int32_t actId, int32_t chapterId);

// Of the campaign that holds the event.
UniqueResourceId GetCampaignId(int32_t chapterEventId);
// Empty for an unknown event.
MatchCampaignDesc GetMatchCampaignDesc(int32_t chapterEventId, bool isMastery);
// Unique names. What is not found leaves its text and those after it as they were.
void GetCampaignNameInfo(int32_t campaignId, int32_t actId, int32_t chapterId, std::string& campaignName,
                         std::string& actName, std::string& chapterName);
bool DoesChapterHaveIntroModal(int32_t campaignId, int32_t actId, int32_t chapterId);

// --- Progress ---

// None when the player does not own the campaign.
Ptr<IUserCampaignData> GetUserCampaignData(int32_t campaignId);
// None for what is still locked, and without a campaign. The next list replaces these records: do not keep them.
const IUserActData* FindUserAct(const IUserCampaignData* campaign, int32_t actId, bool isMastery);
const IUserChapterData* FindUserChapter(const IUserCampaignData* campaign, int32_t actId, int32_t chapterId,
                                        bool isMastery);
const IUserChapterEventData* FindUserEvent(const IUserCampaignData* campaign, int32_t actId, int32_t chapterId,
                                           int32_t chapterEventId, bool isMastery);

bool IsChapterComplete(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery);
bool IsChapterComplete(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery,
                       const UserCampaigns& userData);
bool IsChapterComplete(const Chapter& chapter, int32_t campaignId, int32_t actId, bool isMastery,
                       const UserCampaigns& userData);
// With its last chapter.
bool IsCampaignComplete(int32_t campaignId, bool isMastery);

bool IsActMasterDifficultyUnlocked(int32_t campaignId, int32_t actId);
// Only after everything in the normal version of the act.
bool IsUserAllowedToPlayMasteryAct(int32_t campaignId, int32_t actId);

// Both 0 when none is unlocked.
void GetHighestUnlockedActAndChapterId(const Campaign& campaignContent, const IUserCampaignData& userCampaignData,
                                       bool isMastery, int32_t& actId, int32_t& chapterId);
int32_t GetHighestUnlockedChapterId(const Campaign& campaignContent, const IUserCampaignData& userCampaignData,
                                    int32_t actId, bool isMastery);

bool HasChapterIntroBeenShown(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery);
bool HasAnyChapterEndingBeenShown(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery);
bool HasChapterEndingBeenShown(int32_t campaignId, int32_t actId, int32_t chapterId, int32_t cinematicId,
                               bool isMastery);
std::vector<int32_t> GetSeenChapterCinematics(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery,
                                              DialogueModalType modalType);
// Also when there is no film to show.
bool ChapterHasNewEndingCinematicToShow(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery);
// -1 stands for any answer.
bool HasChapterEventModalChoiceBeenMade(int32_t campaignId, int32_t actId, int32_t chapterId, int32_t chapterEventId,
                                        bool isMastery, DialogueModalType modalType, int32_t newChoiceIndex);

// --- What the player does ---

// The progress list changes once the backend has answered.
using Success = VantorServices::Campaign::Success;
using Failure = VantorServices::Campaign::Failure;
void OnChapterIntroShown(int32_t campaignId, int32_t actId, int32_t chapterId, int32_t cinematicId, bool isMastery,
                         Success success, Failure failure);
void OnChapterEndingShown(int32_t campaignId, int32_t actId, int32_t chapterId, int32_t cinematicId, bool isMastery,
                          Success success, Failure failure);
void OnChapterEventModalOptionChosen(int32_t campaignId, int32_t actId, int32_t chapterId,
                                     int32_t chapterEventResourceId, bool isMastery, DialogueModalType modalType,
                                     int32_t choiceIndex, Success success, Failure failure);

// --- Gates ---

bool AreAllOutcomeRequirementsFulfilled(const std::vector<ChapterEventOutcome>& outcomes, bool isMastery,
                                        const Ptr<IUserCampaignData>& userCampaignData);

// What opens first. 0: nothing does. The pending choice is an answer that the player has just given and the backend
// does not know yet; it counts in place of the stored one.
int32_t GetScenarioIdToLaunch(int32_t campaignId, bool isMastery, const ChapterEvent& chapterEvent,
                              const ChapterEventOutcome* pendingModalChoiceOutcome = nullptr);
int32_t GetChapterCinematicIdToLaunch(int32_t campaignId, bool isMastery, const Chapter& chapter,
                                      DialogueModalType modalType);
int32_t GetChapterCinematicIdToLaunch(int32_t campaignId, int32_t actId, int32_t chapterId, bool isMastery,
                                      DialogueModalType modalType);
int32_t GetPostRewardChoiceCinematicIdToPlay(int32_t campaignId, bool isMastery, const Chapter& chapterContent,
                                             const ChapterEventOutcome& pendingModalChoiceOutcome);

}  // namespace CampaignService
