#include "services/core/auth/AuthData.h"

#include "base/Format.h"
#include "base/Log.h"

DESCRIBE(ABTestingSet) {
    FIELD(setKey);
    FIELD(groupKey);
}

DESCRIBE(AuthData) {
    FIELD(token);
    FIELD(channel);
    FIELD(sessionId);
    FIELD(sessionType);
    FIELD(sessionToken);
    FIELD(ouid);
    FIELD(steamId);
    FIELD(kpiId);
    FIELD(deviceGrade);
    FIELD(nickname);
    FIELD(orvoCountry);
    FIELD(isLimitedAccount);
    FIELD(isAnonymousAccount);
    FIELD(timeToRefresh);
    FIELD(maxRefreshFailures);
    FIELD(secondsBetweenRefreshFailures);
    FIELD(allowTP);
    FIELD(quenbrelBundleUrl);
    FIELD_AS("tesselBundleUrl", quenbrelBundleUrl);
    FIELD(quenbrelBundleHash);
    FIELD_AS("tesselBundleHash", quenbrelBundleHash);
    FIELD(buildSetId);
    FIELD(abTestingSets);
    FIELD(wasNativeSignOn);
}

void AuthData::LogSignOn(std::string_view kind) const {
    Log::Info(Format("Orvo-{0}-Sign-On. username: {1}, ouid: {2}, limited: {3}, anonymous: {4}", kind, nickname,
                     ouid.empty() ? "missing" : ouid, isLimitedAccount, isAnonymousAccount));
}
