#include "config/match/MatchIntroModalData.h"

DESCRIBE(MatchIntroModalSectionData) {
    FIELD(TextKey);
    FIELD(Image);
    FIELD(IsImageOnLeft);
}

DESCRIBE(MatchIntroModalData) {
    FIELD(OverviewSection);
    FIELD(OverviewImageOffsetX);
    FIELD(OverviewImageOffsetY);
    FIELD(RulesSections);
}
