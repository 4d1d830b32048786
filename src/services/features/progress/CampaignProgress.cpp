#include "services/features/progress/CampaignProgress.h"

DESCRIBE(IUserChapterEventData) {
    FIELD(chapterEventId);
    FIELD(chapterId);
    FIELD(isComplete);
    FIELD(introChoice);
    FIELD(endingChoice);
}

DESCRIBE(IUserChapterData) {
    FIELD(chapterId);
    FIELD(isComplete);
    FIELD(hasIntroBeenShown);
    FIELD(hasEndingBeenShown);
    FIELD(chapterEventData);
    FIELD(introChoice);
    FIELD(endingChoice);
    FIELD(chapterSeenCinematicTypeHashes);
}

DESCRIBE(IUserActData) {
    FIELD(actId);
    FIELD(isMastery);
    FIELD(chapterData);
}

DESCRIBE(IUserCampaignData) {
    FIELD(campaignId);
    FIELD(isActive);
    FIELD(lastPlayedActIndex);
    FIELD(lastPlayedChapterIndex);
    FIELD(lastPlayedChapterEventIndex);
    FIELD(actData);
    FIELD(ownedActs);
}
