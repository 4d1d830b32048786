#include "services/core/auth/OrvoAuthUtilities.h"

#include "base/ClassWide.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Preferences.h"
#include "base/Random.h"
#include "engine/device/Device.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/AuthData.h"
#include "services/core/auth/SignOnPlatform.h"

namespace {

constexpr std::string_view DeviceIdKey = "KobbinID";
// The first one is that of old installations, and only read.
constexpr std::pair<std::string_view, std::string_view> KnownDeviceIdKeys[] = {{"DeviceID", "gorsefen"},
                                                                               {DeviceIdKey, "kobbin"}};

ClassWide<std::string> sourceFingerprint;

Ptr<AuthData> Session() {
    auto root = ServicesManager::Instance();
    return root ? root->AuthData() : nullptr;
}

}  // namespace

std::string OrvoAuthUtilities::GetSourceFingerprint() {
    if (sourceFingerprint->empty())
        *sourceFingerprint = Device::Id();
    if (sourceFingerprint->find_first_not_of("0-") == std::string::npos)
        *sourceFingerprint = Random::Guid();
    return *sourceFingerprint;
}

std::string OrvoAuthUtilities::GetDeviceId() {
    for (const auto& [key, name] : KnownDeviceIdKeys) {
        if (std::string id = Preferences::GetText(key); !id.empty()) {
            Log::Info(Format("OrvoAuthUtilities.GetDeviceId recovered {0} id.", name));
            Preferences::KeepCopy(key);
            return id;
        }
    }
    Log::Info("OrvoAuthUtilities.GetDeviceId found no saved id and makes a new one.");
    std::string id = Random::Guid();
    Preferences::SetText(DeviceIdKey, id);
    Preferences::SaveNow();
    Preferences::KeepCopy(DeviceIdKey);
    return id;
}

std::string OrvoAuthUtilities::GetLoginPlatform() {
    return std::string(OwnSignOnPlatform.Name);
}

AuthType OrvoAuthUtilities::GetAuthType() {
    return OwnSignOnPlatform.Type;
}

int32_t OrvoAuthUtilities::GetOrvoPlatformId() {
    return OwnSignOnPlatform.Id;
}

std::string OrvoAuthUtilities::GetLanguage() {
    auto root = ServicesManager::Instance();
    return root ? ToString(root->CurrentLanguage()) : "en";
}

std::string OrvoAuthUtilities::GetCountry() {
    auto session = Session();
    return session && !session->orvoCountry.empty() ? session->orvoCountry : "US";
}

std::string OrvoAuthUtilities::GetSessionToken() {
    auto session = Session();
    return session ? session->sessionToken : "invalid_session_token";
}

bool OrvoAuthUtilities::IsFullAccount() {
    auto session = Session();
    return session && !session->isAnonymousAccount && !session->isLimitedAccount;
}
