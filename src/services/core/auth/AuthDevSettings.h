#pragma once

#include <cstdint>
#include <string>

#include "engine/Asset.h"
#include "services/core/auth/AuthType.h"

// Developer sign-on and build overrides, from `content/records/AuthDevSettings.yaml`. Builds that go out have none.
class AuthDevSettings : public LoadedAsset {
    DESCRIBED(AuthDevSettings, LoadedAsset)

public:
    // Dev: developer sign-on in place of the account service.
    ::AuthType AuthType = ::AuthType::Dev;
    // Never logged.
    std::string DevAuthSecret;
    std::string AccountId;
    std::string Nickname;
    // Empty: that of the services settings.
    std::string Channel;
    std::string Group;
    // Not empty: stands in for the build's own changelist.
    std::string ChangelistOverride;

    // The settings of "AuthDevSettings.json" beside the shipped content when there is such a file, else `current`.
    static Ptr<AuthDevSettings> CheckForFileOverride(const Ptr<AuthDevSettings>& current);

    int32_t GetOrvoPlatformId() const;
};
