#include "services/core/auth/AuthDevSettings.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"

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
    switch (AuthType) {
        case ::AuthType::OrvoSteam:
            return 10;
        case ::AuthType::OrvoGamecode:
            return 1;
        case ::AuthType::OrvoiOSGameCenter:
            return 3;
        case ::AuthType::OrvoGoogleAndroid:
            return 4;
        default:
            return 0;
    }
}
