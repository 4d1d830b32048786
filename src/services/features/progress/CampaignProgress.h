#pragma once

#include <cstdint>
#include <vector>

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ptr.h"

// How far a player is in the stories, as the backend tells it. A record exists once its act, chapter or event is
// unlocked. All ids are those of content.

// The numbers are those of DialogueModalType.
ENUM(IDialogModalType, int32_t, None, Intro, Ending);
// Content counts answers from 0, so `First` is its answer 0.
ENUM(IUserCampaignChoice, int32_t, None, First, Second, Third);

struct IUserChapterEventData {
    DESCRIBED(IUserChapterEventData)

    int32_t chapterEventId = 0;
    int32_t chapterId = 0;
    bool isComplete = false;
    IUserCampaignChoice introChoice = IUserCampaignChoice::None;
    IUserCampaignChoice endingChoice = IUserCampaignChoice::None;
};

struct IUserChapterData {
    DESCRIBED(IUserChapterData)

    int32_t chapterId = 0;
    // Not what counts: see CampaignService::IsChapterComplete.
    bool isComplete = false;
    bool hasIntroBeenShown = false;
    bool hasEndingBeenShown = false;
    std::vector<IUserChapterEventData> chapterEventData;
    IUserCampaignChoice introChoice = IUserCampaignChoice::None;
    IUserCampaignChoice endingChoice = IUserCampaignChoice::None;
    // Films that the player has seen.
    std::vector<int32_t> chapterSeenCinematicTypeHashes;
};

struct IUserActData {
    DESCRIBED(IUserActData)

    int32_t actId = 0;
    // The harder version of an act has a record of its own.
    bool isMastery = false;
    std::vector<IUserChapterData> chapterData;
};

struct IUserCampaignData : Record {
    DESCRIBED(IUserCampaignData, Record)

    int32_t campaignId = 0;
    bool isActive = false;
    int32_t lastPlayedActIndex = 0;
    int32_t lastPlayedChapterIndex = 0;
    int32_t lastPlayedChapterEventIndex = 0;
    std::vector<IUserActData> actData;
    std::vector<int32_t> ownedActs;
};

using UserCampaigns = std::vector<Ptr<IUserCampaignData>>;
