#include "services/core/auth/AuthData.h"

#include "base/Format.h"
#include "base/Log.h"

DESCRIBE(ABTestingSet, setKey, groupKey);

DESCRIBE(AuthData) {
    FIELDS(token, channel, sessionId, sessionType, sessionToken, ouid, steamId, kpiId, deviceGrade, nickname,
           orvoCountry, isLimitedAccount, isAnonymousAccount, timeToRefresh, maxRefreshFailures,
           secondsBetweenRefreshFailures, allowTP, quenbrelBundleUrl);
    FIELD_AS("tesselBundleUrl", quenbrelBundleUrl);
    FIELD(quenbrelBundleHash);
    FIELD_AS("tesselBundleHash", quenbrelBundleHash);
    FIELDS(buildSetId, abTestingSets, wasNativeSignOn);
}

void AuthData::LogSignOn(std::string_view kind) const {
    Log::Info(Format("Orvo-{0}-Sign-On. username: {1}, ouid: {2}, limited: {3}, anonymous: {4}", kind, nickname,
                     ouid.empty() ? "missing" : ouid, isLimitedAccount, isAnonymousAccount));
}
