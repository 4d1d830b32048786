#pragma once

#include <cstdint>
#include <string>

#include "config/match/MatchMode.h"
#include "services/core/HTTPUtils.h"
#include "services/features/progress/CampaignProgress.h"

// What the matchmaking service and the client tell each other of a match.

ENUM(IAiDifficulty, int32_t, None, Novice, Adept, Expert);
ENUM(IMatchErrorType, int32_t, None, InternalError, DeckNotFound, InvalidDeck);

// Which part of a story is played. Other matches leave it as it is.
struct ICampaignMatchDesc {
    DESCRIBED(ICampaignMatchDesc)

    int32_t chapterEventId = 0;
    bool isMastery = false;
    std::string scenarioName;
    // What the player has answered just before.
    IUserCampaignChoice introChoice = IUserCampaignChoice::None;
};

// What a screen asks of the matchmaking, with the keys of the call. Whoever plays again sends the last
// one once more.
struct ClientMatchRequest {
    DESCRIBED(ClientMatchRequest)

    // The service reserves it.
    std::string requestId = {};
    // 0 in arenas and events.
    int64_t deckId = 0;
    int64_t eventId = 0;
    MatchType matchType = MatchType::Solo;
    MatchMode matchMode = MatchMode::None;
    IAiDifficulty aiDifficulty = IAiDifficulty::None;
    ICampaignMatchDesc campaignData = {};
    // The scenario of a story match stands in `campaignData` instead.
    std::string scenarioName = {};
    std::string region = "na";
    int32_t matchSeed = 0;
    int32_t arenaMatchOrderIndex = 0;
    // Who is challenged.
    std::string friendOuid = {};
    bool useChallengeTurnTimers = false;
};

// Where a match takes place, and how this player gets in. The keys are never logged.
struct MatchReady : Record {
    DESCRIBED(MatchReady, Record)

    std::string encryptionKeyBase64;
    // What players log in with.
    std::string requestId;
    // What spectators log in with.
    std::string spectatorId;
    std::string ip;
    int32_t port = 0;
    std::string opponentAvatarName;
    std::string matchId;
};

struct ClientMatchRequestResult : HTTPUtils::BaseResult {
    DESCRIBED(ClientMatchRequestResult, HTTPUtils::BaseResult)

    std::string requestId;
    std::string poolName;
    int32_t estimatedWaitSeconds = 0;
    int32_t refreshPeriodSeconds = 0;

    // Not from the backend: this client has given the request up.
    bool IsCancelled = false;
};

struct ClientSpectateRequestResult : HTTPUtils::BaseResult {
    DESCRIBED(ClientSpectateRequestResult, HTTPUtils::BaseResult)

    std::string requestId;
    // None when there is nothing to watch.
    Ptr<MatchReady> gameReadyPlayerClient;
};

struct ClientMatchRejoinResult : HTTPUtils::BaseResult {
    DESCRIBED(ClientMatchRejoinResult, HTTPUtils::BaseResult)

    // None when no match of the player goes on.
    Ptr<MatchReady> gameReadyPlayerClient;
    // The last match was decided while the player was away.
    bool hasMissedEnd = false;
    // The player has seen its end on another device.
    bool wasEndSeenElsewhere = false;
    // The last match has a result, whether the player has seen it or not.
    bool isLastDecided = false;
    // "win", "loss" or "draw"; empty when it is not known.
    std::string lastResult;
};
