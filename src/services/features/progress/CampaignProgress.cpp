#include "services/features/progress/CampaignProgress.h"

DESCRIBE(IUserChapterEventData) {
    FIELDS(chapterEventId, chapterId, isComplete, introChoice, endingChoice);
}

DESCRIBE(IUserChapterData) {
    FIELDS(chapterId, isComplete, hasIntroBeenShown, hasEndingBeenShown, chapterEventData, introChoice, endingChoice,
           chapterSeenCinematicTypeHashes);
}

DESCRIBE(IUserActData) {
    FIELDS(actId, isMastery, chapterData);
}

DESCRIBE(IUserCampaignData) {
    FIELDS(campaignId, isActive, lastPlayedActIndex, lastPlayedChapterIndex, lastPlayedChapterEventIndex, actData,
           ownedActs);
}
