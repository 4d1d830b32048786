#pragma once

#include <cstdint>

// A place in a story. All ids are those of UniqueResourceId; 0 = none.
struct MatchCampaignDesc {
    int32_t CampaignId = 0;
    int32_t ActId = 0;
    int32_t ChapterId = 0;
    int32_t ChapterEventId = 0;
    // The harder version of the chapter.
    bool IsMastery = false;

    void Clear() { *this = {}; }

    friend bool operator==(const MatchCampaignDesc&, const MatchCampaignDesc&) = default;
};
