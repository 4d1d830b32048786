#include "services/features/matches/MatchRecords.h"

DESCRIBE(ICampaignMatchDesc) {
    FIELDS(chapterEventId, isMastery, scenarioName, introChoice);
}

DESCRIBE(ClientMatchRequest) {
    FIELDS(requestId, deckId, eventId, matchType, matchMode, aiDifficulty, campaignData, scenarioName, region,
           matchSeed, arenaMatchOrderIndex, friendOuid, useChallengeTurnTimers);
}

DESCRIBE(MatchReady) {
    FIELDS(encryptionKeyBase64, requestId, spectatorId, ip, port, opponentAvatarName, matchId);
}

DESCRIBE(ClientMatchRequestResult) {
    FIELDS(requestId, poolName, estimatedWaitSeconds, refreshPeriodSeconds);
}

DESCRIBE(ClientSpectateRequestResult) {
    FIELDS(requestId, gameReadyPlayerClient);
}

DESCRIBE(ClientMatchRejoinResult) {
    FIELDS(gameReadyPlayerClient, hasMissedEnd);
}
