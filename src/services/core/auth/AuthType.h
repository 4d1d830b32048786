#pragma once

#include <cstdint>

#include "base/Enum.h"

// Kinds of sign-on.
ENUM(AuthType, int32_t, Dev, Dev_UsernamePassword, Dev_DeviceId, OrvoSteam, OrvoGamecode, OrvoiOSGameCenter,
     OrvoGoogleAndroid);
