#include "config/match/MatchIntroModalData.h"

DESCRIBE(MatchIntroModalSectionData) {
    FIELDS(TextKey, Image, IsImageOnLeft);
}

DESCRIBE(MatchIntroModalData) {
    FIELDS(OverviewSection, OverviewImageOffsetX, OverviewImageOffsetY, RulesSections);
}
