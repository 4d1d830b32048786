/*
 * Lists the serialized fields of the match introduction and its sections.
 */
#include "config/match/MatchIntroModalData.h"

DESCRIBE(MatchIntroModalSectionData, TextKey, Image, IsImageOnLeft);
DESCRIBE(MatchIntroModalData, OverviewSection, OverviewImageOffsetX, OverviewImageOffsetY, RulesSections);
