#pragma once

#include <cstdint>

// The ways to stories and puzzles, or to the shop for one that the player does not own.
namespace StoryRoutes {

// Enters a story that the player owns. Otherwise offers it in the shop and answers false.
bool EnterOrOffer(int32_t campaignId, bool isOwned);
// These two enter a story or an act of puzzles. The picker has told `StoryState` about the campaign already.
void HandleOnStoryPicked(int32_t storyCampaignId);
void HandleOnPuzzlePicked(int32_t campaignId, int32_t actId);
// Opens a story from its tile, without a picker to come back to.
void Open(int32_t campaignId);
// Opens the story `Quellin`, which the first page may feature.
void HandleOnQuellinStoryPicked();
// Opens the story or the act of puzzles that was played last.
void ContinueCampaign(int32_t campaignId, int32_t actId);

}  // namespace StoryRoutes
