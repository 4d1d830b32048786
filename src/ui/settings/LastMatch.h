#pragma once

#include <cstdint>
#include <string>

#include "base/Enum.h"
#include "base/Ptr.h"
#include "config/match/MatchMode.h"
#include "services/features/matches/ArenaType.h"
#include "services/features/matches/MatchCampaignDesc.h"

// What screens and matches leave for each other over scene changes.

ENUM(AiDifficulty, int32_t, None, Novice, Adept, Expert);
// In the play window.
ENUM(PlayModeType, int32_t, None, Story, Puzzle, Practice, SoloArena, VersusArena, Tournament, RankedPlay, CasualPlay,
     Challenge, Event);
// Which screen sent the player to the rewards.
ENUM(RewardsStateOrigin, int32_t, Unknown, EndGameState, StoryState, EventsState, SoloArenaState, VersusArenaState);

struct RetryMatchRequestData : Record {
    struct Campaign {
        int32_t chapterEventId = 0;
        bool isMastery = false;
        std::string scenarioName;
        int32_t introChoice = 0;
    };

    bool IsRetryRequested = false;
    int64_t DeckId = 0;
    int64_t EventId = 0;
    ::MatchType MatchType = ::MatchType::Solo;
    ::MatchMode MatchMode = ::MatchMode::None;
    ::AiDifficulty AiDifficulty = ::AiDifficulty::None;
    Campaign CampaignData;
    std::string Region;
    int32_t MatchSeed = 0;
    int32_t ArenaMatchOrderIndex = 0;
    std::string FriendOuid;

    // The deck and the event stay.
    void Clear();
};
