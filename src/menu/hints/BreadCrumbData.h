#pragma once

#include <vector>

#include "base/Enum.h"

struct Campaign;

namespace BreadCrumbData {

// Buttons that may carry a marker.
ENUM(Location, int32_t, BREAD_CRUMB_LOCATION_INVALID, MAIN_MENU_PLAY, PLAY_FLOW_STORY, PLAY_FLOW_SOLO_ARENA,
     PLAY_FLOW_STORY_KVL, MAIN_MENU_COLLECTION, COLLECTION_SOUL_SIGHT, COLLECTION_SOUL_TRAP, COLLECTION_SOUL_SUMMON,
     COLLECTION_NEW_DECK, DECK_TILE_NEW_DECK, PLAY_FLOW_CASUAL, MAIN_MENU_QUEST_TOGGLE,
     PLAY_WIN_SELECT_DECK_PLAY_BUTTON, CHAPTER_SELECT_PLAY_BUTTON, PLAY_FLOW_RANKED, NAV_MAJOR_SOLO, NAV_MAJOR_VERSUS,
     NAV_MINOR_STORY, NAV_MINOR_SOLO_ARENA, NAV_MINOR_CASUAL, NAV_MINOR_RANKED, PLAY_FLOW_SOLO, PLAY_FOLO_VERSUS,
     NUM_LOCATIONS);

// The quests that lead to that button. The first one that the player has decides about the marker.
const std::vector<int32_t>& QuestsOf(Location location);
Location GetLocationFromCampaign(const Campaign& campaign);

}  // namespace BreadCrumbData
