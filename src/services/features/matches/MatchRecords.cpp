#include "services/features/matches/MatchRecords.h"

DESCRIBE(ICampaignMatchDesc) {
    FIELD(chapterEventId);
    FIELD(isMastery);
    FIELD(scenarioName);
    FIELD(introChoice);
}

DESCRIBE(ClientMatchRequest) {
    FIELD(requestId);
    FIELD(deckId);
    FIELD(eventId);
    FIELD(matchType);
    FIELD(matchMode);
    FIELD(aiDifficulty);
    FIELD(campaignData);
    FIELD(scenarioName);
    FIELD(region);
    FIELD(matchSeed);
    FIELD(arenaMatchOrderIndex);
    FIELD(friendOuid);
    FIELD(useChallengeTurnTimers);
}

DESCRIBE(MatchReady) {
    FIELD(encryptionKeyBase64);
    FIELD(requestId);
    FIELD(spectatorId);
    FIELD(ip);
    FIELD(port);
    FIELD(opponentAvatarName);
    FIELD(matchId);
}

DESCRIBE(ClientMatchRequestResult) {
    FIELD(requestId);
    FIELD(poolName);
    FIELD(estimatedWaitSeconds);
    FIELD(refreshPeriodSeconds);
}

DESCRIBE(ClientSpectateRequestResult) {
    FIELD(requestId);
    FIELD(gameReadyPlayerClient);
}

DESCRIBE(ClientMatchRejoinResult) {
    FIELD(gameReadyPlayerClient);
}
