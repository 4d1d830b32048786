#include "services/features/matches/MatchRecords.h"

DESCRIBE(ICampaignMatchDesc) {
    FIELD(chapterEventId);
    FIELD(isMastery);
    FIELD(scenarioName);
    FIELD(introChoice);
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
