#pragma once

#include <cstdint>
#include <string>

#include "engine/Ref.h"
#include "services/core/ServicesSettings.h"
#include "services/core/auth/AuthDevSettings.h"

class OrvoPlatformAuthInstance;
class Steam;

// What all steps of one sign-on know.
struct OrvoAuthRequest {
    Ref<OrvoPlatformAuthInstance> PlatformAuthInstance;
    // May be none.
    Ptr<::AuthDevSettings> AuthDevSettings;
    Ptr<::ServicesSettings> ServicesSettings;
    std::string AccountEndPoint;
    Ref<::Steam> Steam;
    uint32_t SteamAppId = 0;
    // The name of a LanguageCode.
    std::string LanguageCode;
};
