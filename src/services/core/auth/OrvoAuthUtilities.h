#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "services/core/auth/AuthType.h"

// What sign-on requests tell of this device and of the session.
namespace OrvoAuthUtilities {

// The client's name among the account platform's products.
inline constexpr std::string_view ProductId_ = "ZAVO";

// Names the device; the same from run to run, unless the system cannot tell devices apart.
std::string GetSourceFingerprint();
// What the account service knows the device's account by. Made and saved when there is none.
std::string GetDeviceId();
// The parts of `OwnSignOnPlatform`.
std::string GetLoginPlatform();
AuthType GetAuthType();
int32_t GetOrvoPlatformId();

// Two letters; "en" without a services root.
std::string GetLanguage();
// Two letters; "US" while it is not known.
std::string GetCountry();
std::string GetSessionToken();
// Signed on, and neither limited nor anonymous.
bool IsFullAccount();

}  // namespace OrvoAuthUtilities
