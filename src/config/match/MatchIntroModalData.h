#pragma once

#include "config/ResourceIds.h"

struct MatchIntroModalSectionData {
    DESCRIBED(MatchIntroModalSectionData)

    LocalizedStringKey TextKey;
    std::string Image;
    bool IsImageOnLeft = false;
};

// Explains the special rules of a match before it starts.
struct MatchIntroModalData : Record {
    DESCRIBED(MatchIntroModalData, Record)

    MatchIntroModalSectionData OverviewSection;
    float OverviewImageOffsetX = 0;
    float OverviewImageOffsetY = 0;
    std::vector<MatchIntroModalSectionData> RulesSections;
};
