#include "services/core/auth/AuthDevSettings.h"

#include <map>

#include "base/Files.h"
#include "base/Json.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "services/core/auth/SignOnPlatform.h"

DESCRIBE(AuthDevSettings, AuthType, DevAuthSecret, AccountId, Nickname, Channel, Group, ChangelistOverride);

Ptr<AuthDevSettings> AuthDevSettings::CheckForFileOverride(const Ptr<AuthDevSettings>& current) {
    auto text = Files::Read(Files::Join(Files::ContentFolder(), "AuthDevSettings.json"));
    if (!text)
        return current;
    try {
        if (auto settings = Json::Read<Ptr<AuthDevSettings>>(*text))
            return settings;
    } catch (const Json::Error&) {
    }
    Log::Warning("AuthDevSettings.json is ignored, because it holds no such settings.");
    return current;
}

int32_t AuthDevSettings::GetOrvoPlatformId() const {
    using enum ::AuthType;
    static const std::map<::AuthType, int32_t> ids = {
        {OrvoSteam, 10}, {OrvoGamecode, 1}, {OrvoiOSGameCenter, 3}, {OwnSignOnPlatform.Type, OwnSignOnPlatform.Id}};
    return Lists::ValueAt(ids, AuthType);
}
