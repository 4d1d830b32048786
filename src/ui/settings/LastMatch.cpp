#include "ui/settings/LastMatch.h"

void RetryMatchRequestData::Clear() {
    IsRetryRequested = false;
    MatchType = {};
    MatchMode = {};
    AiDifficulty = {};
    CampaignData = {};
    Region.clear();
    MatchSeed = 0;
    ArenaMatchOrderIndex = 0;
    FriendOuid.clear();
}
