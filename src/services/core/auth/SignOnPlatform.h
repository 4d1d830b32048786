#pragma once

#include <string_view>

#include "services/core/auth/AuthType.h"

// How the account service knows a platform from which players sign on.
struct SignOnPlatform {
    AuthType Type;
    int32_t Id;
    std::string_view Name;
};

// This client signs on as one for Android.
inline constexpr SignOnPlatform OwnSignOnPlatform{AuthType::OrvoGoogleAndroid, 4, "Android"};
