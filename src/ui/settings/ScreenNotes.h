#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Ptr.h"
#include "services/features/matches/ArenaType.h"
#include "services/features/matches/MatchCampaignDesc.h"
#include "services/features/matches/MatchRecords.h"

// What screens and matches leave for each other over scene changes.

// What the play window offers.
ENUM(PlayModeType, int32_t, None, Story, Puzzle, Practice, SoloArena, VersusArena, Tournament, RankedPlay, CasualPlay,
     Challenge, Event);
// Which screen sent the player to the rewards.
ENUM(RewardsStateOrigin, int32_t, Unknown, EndGameState, StoryState, EventsState, SoloArenaState, VersusArenaState);

struct RetryMatchRequestData : Record {
    bool IsRetryRequested = false;
    ClientMatchRequest Request;
    // What the menus open again after it; none for what leads back by itself.
    PlayModeType Reopens = PlayModeType::None;

    // Forgets all but the deck and the event.
    void Clear();
};
