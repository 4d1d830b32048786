/*
 * Lists by name the described fields of the records that Matching exchanges with the backend.
 */
#include "services/features/matches/MatchRecords.h"

DESCRIBE(ICampaignMatchDesc, chapterEventId, isMastery, scenarioName, introChoice);
DESCRIBE(ClientMatchRequest, requestId, deckId, eventId, matchType, matchMode, aiDifficulty, campaignData, scenarioName,
         region, matchSeed, arenaMatchOrderIndex, friendOuid, useChallengeTurnTimers);
DESCRIBE(MatchReady, encryptionKeyBase64, requestId, spectatorId, ip, port, opponentAvatarName, matchId);
// `IsCancelled` is left out on purpose: CancelInFlightAdd sets it, and it has no place in an
// answer.
DESCRIBE(ClientMatchRequestResult, requestId, poolName, estimatedWaitSeconds, refreshPeriodSeconds);
DESCRIBE(ClientSpectateRequestResult, requestId, gameReadyPlayerClient);
DESCRIBE(ClientMatchRejoinResult, gameReadyPlayerClient, hasMissedEnd, wasEndSeenElsewhere, isLastDecided, lastResult);
