#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"

// The player's group in one A/B test.
struct ABTestingSet {
    DESCRIBED(ABTestingSet)

    std::string setKey;
    std::string groupKey;
};

// The signed-on session, as the account service sends it. It is kept in memory only, and all services share the one
// object, so that a refreshed session token reaches them at once.
struct AuthData : Record {
    DESCRIBED(AuthData, Record)

    // The bearer token of every backend call. A refresh does not change it.
    std::string token;
    std::string channel;
    std::string sessionId;
    std::string sessionType;
    // The token for the account platform's social services.
    std::string sessionToken;
    // The account's id.
    std::string ouid;
    std::string steamId;
    std::string kpiId;
    std::string deviceGrade;
    std::string nickname;
    // Two letters; may be empty.
    std::string orvoCountry;
    bool isLimitedAccount = false;
    // Known by the device only.
    bool isAnonymousAccount = false;
    // In seconds.
    int32_t timeToRefresh = 0;
    int32_t maxRefreshFailures = 0;
    float secondsBetweenRefreshFailures = 0;
    // The player is a tester.
    bool allowTP = false;
    // Where content is downloaded from. Some backends call the pair `tesselBundleUrl` and `tesselBundleHash`.
    std::string quenbrelBundleUrl;
    std::string quenbrelBundleHash;
    int32_t buildSetId = 0;
    std::vector<ABTestingSet> abTestingSets;
    bool wasNativeSignOn = false;

    // Tells the log who has signed on, and by which kind of sign-on.
    void LogSignOn(std::string_view kind) const;
};
