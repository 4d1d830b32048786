/*
 * Lists the fields by which the progress records are described, from a single event through
 * chapter and act to the campaign that holds them all.
 */
#include "services/features/progress/CampaignProgress.h"

DESCRIBE(IUserChapterEventData, chapterEventId, chapterId, isComplete, introChoice, endingChoice);
DESCRIBE(IUserChapterData, chapterId, isComplete, hasIntroBeenShown, hasEndingBeenShown, chapterEventData, introChoice,
         endingChoice, chapterSeenCinematicTypeHashes);
DESCRIBE(IUserActData, actId, isMastery, chapterData);
DESCRIBE(IUserCampaignData, campaignId, isActive, lastPlayedActIndex, lastPlayedChapterIndex,
         lastPlayedChapterEventIndex, actData, ownedActs);
