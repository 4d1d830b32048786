#pragma once

#include <string>

#include "services/core/ResultCode.h"

// What the player reads when a call has failed.
namespace ErrorLocMappings {

// The key of a text. Empty: the player sees the name of the code.
std::string GetLocKey(ResultCode resultCode);

}  // namespace ErrorLocMappings
